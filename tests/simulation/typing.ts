import { linesOf, withoutEmptyEnd } from '../../src/text/noteTexts'
import type { Random } from './random'

/** They repeat within a list and between people, and some begin longer ones. */
const COMMON = ['none', 'clip', 'Take 1', 'Take 12: wet', '']

/** Whether the line begins with its author's name and a number: nobody else can have typed it. */
export const isUnique = (line: string) => /^[A-Z][\da-f]{8}/.test(line)

interface Line {
  text: string
  isOwn: boolean
}

/**
 * What somebody makes of a text, one step after the other: lines of their own come between those that are there, and a list
 * grows at the end. They correct some of their own lines, and take others out.
 */
export function typeSteps(random: Random, author: string, shown: string): string[] {
  const lines = linesOf(shown).map((text): Line => ({ text, isOwn: isUnique(text) && text.startsWith(author) }))
  return Array.from({ length: 3 + random.below(5) }, () => {
    const line = random.pick(lines.filter(isLoose))
    if (!line || random.happens(0.7)) putLine(random, author, lines)
    else if (random.happens(0.5)) line.text += ', dry'
    else lines.splice(lines.indexOf(line), 1)
    // The boxes keep no empty lines at the end.
    return withoutEmptyEnd(lines.map(({ text }) => text).join('\n'))
  })
}

/** Common lines stand below a unique one of the same person: else nobody could say whose they are. */
function putLine(random: Random, author: string, lines: Line[]) {
  if (lines.at(-1)?.isOwn && random.happens(0.5)) lines.push({ text: random.pick(COMMON), isOwn: true })
  else lines.splice(-random.below(5) || lines.length, 0, { text: `${author}${random.uuid().slice(0, 8)}`, isOwn: true })
}

/** No common line loses the one that it stands below. */
const isLoose = ({ isOwn }: Line, index: number, lines: readonly Line[]) =>
  isOwn && (index === lines.length - 1 || isUnique(lines[index + 1]!.text))
