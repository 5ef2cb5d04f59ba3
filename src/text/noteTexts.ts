/** Whether the line stands there, or has been typed on since: "Hat" as "Hat, red", but not as "Hatpin". */
function says(text: string, line: string): boolean {
  const start = line.trim()
  const hasSeveralWords = start.includes(' ')
  return text.split('\n').some((other) => {
    const rest = other.trim().slice(start.length)
    return other.trim().startsWith(start) && (hasSeveralWords || /^($|[\s.,:;!?])/.test(rest))
  })
}

/** What `text` says and `known` doesn't. */
export function leaveOutKnown(text: string, known: string): string {
  const isNew = (line: string) => !line.trim() || !says(known, line)
  return text.split('\n').filter(isNew).join('\n').trimStart()
}

/**
 * What was typed, and above it the lines that others have added to the stored text since the `former` one. Without that it
 * replaces the stored text.
 */
export function withAdded(typed: string, stored: string | null | undefined, former: string | null | undefined): string {
  const added = former === undefined ? '' : leaveOutKnown(stored ?? '', former ?? '')
  return added ? joinTexts(added, typed) : typed
}

/** A line that both have stands there once. */
export function joinTexts(first: string, second: string): string {
  const typedOn = (line: string) => (line.trim() && second.split('\n').find((other) => says(other, line))) || line
  const lines = first.split('\n').map(typedOn).join('\n')
  return [lines, leaveOutKnown(second, lines)].filter(Boolean).join('\n')
}
