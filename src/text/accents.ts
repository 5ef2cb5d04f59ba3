const ACCENTS = /[\u0300-\u036f]/g

/** Letters that don't come apart into another one and its accent. On other keyboards people type what stands beside them. */
const OTHERS: Record<string, string> = {
  ...{ Ø: 'O', ø: 'o', Ł: 'L', ł: 'l', Đ: 'D', đ: 'd', Ð: 'D', ð: 'd', Ħ: 'H', ħ: 'h', Ŧ: 'T', ŧ: 't', ı: 'i' },
  ...{ Æ: 'AE', æ: 'ae', Œ: 'OE', œ: 'oe', ẞ: 'SS', ß: 'ss', Þ: 'TH', þ: 'th' },
}
const ANY_OTHER = new RegExp(`[${Object.keys(OTHERS).join('')}]`, 'g')

/** "Zoë" becomes "Zoe", and "Sæther" "Saether". */
export function withoutAccents(text: string): string {
  const letters = text.normalize('NFD').replace(ACCENTS, '').normalize()
  return letters.replace(ANY_OTHER, (letter) => OTHERS[letter]!)
}

/** Punctuation and blanks beyond ASCII, as regular expressions name them. A search would take them for letters. */
export const SIGNS = '\\u00a0¡§«\\u00ad´¶·»¿ʻʼ\\u2000-\\u206f'
const ANY_SIGN = new RegExp(`[${SIGNS}]`, 'g')
/** What phones write by themselves, and what some keyboards have for an apostrophe. */
const KEYBOARD_SIGNS: Record<string, string> = {
  ...{ '‘': "'", '’': "'", '´': "'", ʻ: "'", ʼ: "'" },
  ...{ '“': '"', '”': '"', '–': '-', '—': '-' },
}

/** A text as people look it up: without accents, with the signs of a keyboard, and a blank for every other sign. */
export function toPlainText(text: string): string {
  return withoutAccents(text).replace(ANY_SIGN, (sign) => KEYBOARD_SIGNS[sign] ?? ' ')
}
