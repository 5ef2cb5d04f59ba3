const ACCENTS = /[\u0300-\u036f]/g

const row = (first: string, length: number) =>
  Array.from({ length }, (_, place) => String.fromCharCode(first.charCodeAt(0) + place))

/** In each script that phones type numbers in, the other digits follow the zero. */
const DIGITS = Array.from('٠۰०০੦૦୦௦౦೦൦๐໐༠၀០', (zero) => row(zero, 10).map((digit, value) => [digit, value]))
/** All that stands on a keyboard, in the width of a Japanese or Chinese letter. */
const WIDE = row('！', 94).map((sign, place) => [sign, row('!', 94)[place]])

/** What doesn't come apart into another letter and its accent. On other keyboards people type what stands beside it. */
export const OTHERS: Record<string, string> = {
  ...{ Ø: 'O', ø: 'o', Ł: 'L', ł: 'l', Đ: 'D', đ: 'd', Ð: 'D', ð: 'd', Ħ: 'H', ħ: 'h', Ŧ: 'T', ŧ: 't', ı: 'i' },
  ...{ Æ: 'AE', æ: 'ae', Œ: 'OE', œ: 'oe', ẞ: 'SS', ß: 'ss', Þ: 'TH', þ: 'th' },
  // What phones write by themselves, and what some keyboards have for an apostrophe.
  ...{ '‘': "'", '’': "'", '´': "'", ʻ: "'", ʼ: "'", '“': '"', '”': '"', '–': '-', '—': '-' },
  ...{ '٫': '.', '٬': ',', '\u3000': ' ' },
  ...Object.fromEntries([...DIGITS.flat(), ...WIDE]),
}

/** Besides those, the punctuation and blanks beyond ASCII. A search would take them for letters. */
const ANY_OTHER = new RegExp(`[${Object.keys(OTHERS).join('')}\\u00a0¡§«\\u00ad¶·»¿\\u2000-\\u206f]`, 'g')

/**
 * A text as people look it up, whatever their keyboard: "Zoe" for "Zoë", "Saether" for "Sæther", "102A" for "１０２Ａ" and
 * "۱۰۲A". It has a blank for each sign that keyboards lack.
 */
export function toPlainText(text: string): string {
  const letters = text.normalize('NFD').replace(ACCENTS, '').normalize()
  return letters.replace(ANY_OTHER, (letter) => OTHERS[letter] ?? ' ')
}

/** What is stored of a typed number: "1234.5" for "1234,5", "1.234,5" and "۱٬۲۳۴٫۵". */
export function toPlainNumber(text: string): string {
  return toPlainText(text)
    .replace(/[.,](?=\d{3}[.,])/g, '')
    .replace(',', '.')
}
