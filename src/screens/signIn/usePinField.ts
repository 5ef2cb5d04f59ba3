import { useRef, useState } from 'react'
import { plainDigits } from './plainDigits'

const LENGTH = 4

/** What is typed into a PIN field. A moment after the last digit, which must be seen, `onEntered` gets the PIN. */
export function usePinField(moment: number, onEntered: (pin: string) => void) {
  const [pin, setPin] = useState('')
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)

  function onChangeText(typed: string) {
    const text = plainDigits(typed)
    if (!/^\d*$/.test(text) || text.length > LENGTH) return
    setPin(text)
    if (text.length < LENGTH) return
    // A digit that is deleted and typed again doesn't enter the PIN twice.
    clearTimeout(timer.current)
    timer.current = setTimeout(onEntered, moment, text)
  }

  return { pin, onChangeText, clear: () => setPin('') }
}
