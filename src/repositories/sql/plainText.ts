import { type Expression, sql } from 'kysely'
import { withoutAccents } from '../../text/accents'

/** What phones write by themselves, and the blank of web pages: a search would take them for letters. */
export const SIGNS = '‘’“”–—\u00a0'
const PLAIN_SIGNS = `''""-- `

const codes = (from: number, to: number) => Array.from({ length: to - from }, (_, i) => String.fromCharCode(from + i))
/** Latin, Greek and Cyrillic letters, and at the end accents that stand alone. */
const ACCENTED = [...codes(0xc0, 0x530), ...codes(0x1e00, 0x2000)]
  .filter((letter) => withoutAccents(letter) !== letter)
  .sort((a, b) => withoutAccents(b).length - withoutAccents(a).length)
/** They become two letters. */
const DOUBLE = ACCENTED.filter((letter) => withoutAccents(letter).length > 1)
const SINGLE = ACCENTED.slice(DOUBLE.length)

/** Each of these becomes what stands in the same place, or nothing. */
const MARKED = SIGNS + SINGLE.join('')
const PLAIN = PLAIN_SIGNS + SINGLE.map(withoutAccents).join('')
const spelledOut = DOUBLE.reduce(
  (text, letter) => sql`replace(${text}, ${letter}, ${withoutAccents(letter)})`,
  sql`plain`,
)

/** A text as people look it up: with the signs of a keyboard, and without accents. */
export function plainText(text: Expression<unknown>) {
  const letter = sql`substr(${text}, at + 1, 1)`
  // Most texts have one byte a letter, and so nothing to replace.
  return sql<string | null>`case length(${text}) when octet_length(${text}) then ${text} else (
    with recursive copy(at, plain) as (
      select 0, ''
      union all
      select at + 1, plain || case instr(${MARKED}, ${letter})
        when 0 then ${letter} else substr(${PLAIN}, instr(${MARKED}, ${letter}), 1) end
      from copy where at < length(${text}))
    select ${spelledOut} from copy where at = length(${text})) end`
}
