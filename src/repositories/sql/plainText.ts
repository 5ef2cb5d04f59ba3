import { type Expression, sql } from 'kysely'
import { toPlainText } from '../../text/accents'

const codes = (from: number, to: number) => Array.from({ length: to - from }, (_, i) => String.fromCharCode(from + i))
/** Signs, Latin, Greek and Cyrillic letters, and at the end accents that stand alone. */
const CHANGED = [...codes(0xa0, 0x530), ...codes(0x1e00, 0x2070)]
  .filter((letter) => toPlainText(letter) !== letter)
  .sort((a, b) => toPlainText(b).length - toPlainText(a).length)
/** They become two letters. */
const DOUBLE = CHANGED.filter((letter) => toPlainText(letter).length > 1)
const SINGLE = CHANGED.slice(DOUBLE.length)

/** Each of these becomes what stands in the same place, or nothing. */
const MARKED = SINGLE.join('')
const PLAIN = SINGLE.map(toPlainText).join('')
const spelledOut = DOUBLE.reduce((text, letter) => sql`replace(${text}, ${letter}, ${toPlainText(letter)})`, sql`plain`)

/** `toPlainText` in SQL. */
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
