/** Whether the text says it too. A line may have been typed on since. */
const says = (text: string, line: string) => text.split('\n').some((other) => other.trim().startsWith(line.trim()))

/** What `text` says and `known` doesn't. */
export function leaveOutKnown(text: string, known: string): string {
  const isNew = (line: string) => !line.trim() || !says(known, line)
  return text.split('\n').filter(isNew).join('\n').trimStart()
}

/** A line that both have stands there once. */
export function joinTexts(first: string, second: string): string {
  const typedOn = (line: string) => (line.trim() && second.split('\n').find((other) => says(other, line))) || line
  const lines = first.split('\n').map(typedOn).join('\n')
  return [lines, leaveOutKnown(second, lines)].filter(Boolean).join('\n')
}
