/** In each script that phones type numbers in, the other digits follow the zero. */
const ZEROS = Array.from('٠۰०০੦૦୦௦౦೦൦๐໐༠၀០０')

/** The same text with digits from 0 to 9 in place of those of other scripts. */
export function plainDigits(text: string): string {
  return text.replace(/\D/g, (sign) => {
    const values = ZEROS.map((zero) => sign.charCodeAt(0) - zero.charCodeAt(0))
    return String(values.find((value) => value >= 0 && value <= 9) ?? sign)
  })
}
