const atom = String.raw`[\w!#$%&'*+\-/=?^\`{|}~]+`
const label = String.raw`[a-z\d]([a-z\d-]{0,61}[a-z\d])?`
const byte = String.raw`([01]?\d{1,2}|2[0-4]\d|25[0-5])`

const ADDRESS = new RegExp(`^${atom}(\\.${atom})*@(${label}(\\.${label})+|\\[${byte}(\\.${byte}){3}\\])$`, 'i')

export const isEmailAddress = (text: string) => ADDRESS.test(text)
