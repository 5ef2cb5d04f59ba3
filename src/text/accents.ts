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
