import { StyleSheet, View } from 'react-native'
import { commonStyles, SaveButton, WhiteButton } from '../../kit'

interface Props {
  children: string
  onBlue?: boolean
  /** Else it can't be seen, but keeps its place. */
  isShown: boolean
  onPress: () => void
}

/** Below a list of which something must be chosen. */
export function ConfirmButton({ children, onBlue, isShown, onPress }: Props) {
  const Button = onBlue ? WhiteButton : SaveButton
  return (
    <View style={[styles.footer, !isShown && styles.hidden]}>
      <Button disabled={!isShown} onPress={onPress}>
        {children.toUpperCase()}
      </Button>
    </View>
  )
}

const styles = StyleSheet.create({
  footer: { ...commonStyles.content, padding: 20 },
  hidden: { opacity: 0 },
})
