import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { Logo, ZelText } from '../../kit'
import { WHITE } from '../../text/colours'
import { SignedOutPage } from './SignedOutPage'
import { Title } from './controls'

interface Props {
  title: string
  error: string | false
  children: ReactNode
}

export function PinPage({ title, error, children }: Props) {
  return (
    <SignedOutPage>
      <View style={styles.content}>
        <Logo size={72} color={WHITE} />
        <Title style={styles.title}>{title.toUpperCase()}</Title>
        {children}
        <View aria-live="assertive" style={styles.error}>
          {error && (
            <ZelText bold style={styles.errorText}>
              {error}
            </ZelText>
          )}
        </View>
      </View>
    </SignedOutPage>
  )
}

const styles = StyleSheet.create({
  content: { alignItems: 'center', gap: 24, paddingTop: 24 },
  title: { fontSize: 24, lineHeight: 32 },
  error: { minHeight: 24 },
  errorText: { fontSize: 16, color: WHITE, textAlign: 'center' },
})
