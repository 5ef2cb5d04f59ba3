import { useState } from 'react'
import { t } from '../../text/i18n'
import { Vibration } from 'react-native'
import { useAppDispatch } from '../../store/accessors'
import { WhiteLink } from './controls'
import { PinInput } from './PinInput'
import { PinPage } from './PinPage'
import { unlock } from './unlock'
import { usePinField } from './usePinField'

interface Props {
  savedPin: string
  onForgotten: () => void
}

export function EnterPin({ savedPin, onForgotten }: Props) {
  const dispatch = useAppDispatch()
  const [hasFailed, setHasFailed] = useState(false)
  const [isRight, setIsRight] = useState(false)
  const { pin, clear, onChangeText } = usePinField(100, check)

  function check(entered: string) {
    if (entered === savedPin) {
      setIsRight(true)
      void dispatch(unlock())
    } else {
      Vibration.vibrate(500)
      clear()
      setHasFailed(true)
    }
  }

  return (
    <PinPage title={t('screens.enterPin.title')} error={hasFailed && t('screens.enterPin.mismatched')}>
      <PinInput aria-label={t('screens.enterPin.title')} pin={pin} editable={!isRight} onChangeText={onChangeText} />
      <WhiteLink onPress={onForgotten}>{t('screens.enterPin.forgetPin')}</WhiteLink>
    </PinPage>
  )
}
