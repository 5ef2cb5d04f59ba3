import { useRef, useState } from 'react'
import { toPlainText } from '../../text/plainText'

const LENGTH = 4

/** What is typed into a PIN field. A moment after the last digit, which must be seen, `onEntered` gets the PIN. */
export function usePinField(moment: number, onEntered: (pin: string) => void) {
  const [pin, setPin] = useState('')
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)

  function onChangeText(typed: string) {
    const digits = toPlainText(typed)
    if (!/^\d*$/.test(digits) || digits.length > LENGTH) return
    // A keyboard that composes the digits would write them once more beside others in their place.
    setPin(typed)
    if (digits.length < LENGTH) return
    // A digit that is deleted and typed again doesn't enter the PIN twice.
    clearTimeout(timer.current)
    timer.current = setTimeout(onEntered, moment, digits)
  }

  return { pin, onChangeText, clear: () => setPin('') }
}
