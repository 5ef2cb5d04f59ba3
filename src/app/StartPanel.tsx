import { Image, Pressable, StyleSheet, Text, View } from 'react-native'
import icon from '../../public/icon.png'

export type StartState = 'opening' | 'waiting' | 'ready' | Error

const texts = {
  opening: ['Opening your notes', 'One moment.'],
  waiting: ['Open in another tab', 'Your notes can be open in one tab at a time. Close the other one to go on here.'],
  ready: ['Ready', 'The database is ready. Everything in it stays on this device, with or without a network.'],
}

export function StartPanel({ state, onTryAgain }: { state: StartState; onTryAgain: () => void }) {
  const failed = state instanceof Error
  const [title, text] = failed ? ['Your notes can’t be opened', state.message] : texts[state]
  return (
    <View style={styles.page}>
      <View style={styles.top}>
        <Image source={icon} style={styles.icon} alt="" />
      </View>
      <View style={styles.texts} aria-live="polite">
        <Text style={styles.name}>Marlowen</Text>
        <Text style={styles.title} role="heading">
          {title}
        </Text>
        <Text style={styles.text}>{text}</Text>
        {failed && (
          <Pressable style={styles.button} role="button" onPress={onTryAgain}>
            <Text style={styles.buttonText}>Try again</Text>
          </Pressable>
        )}
      </View>
    </View>
  )
}

const ink = '#17323d'
const paper = '#f7f4ed'
const amber = '#f0a92e'

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: paper },
  top: { height: '42%', backgroundColor: ink, alignItems: 'center', justifyContent: 'flex-end' },
  icon: { width: 280, height: 280 },
  texts: { width: '100%', maxWidth: 560, alignSelf: 'center', padding: 32, gap: 12 },
  name: { color: ink, fontSize: 15, fontWeight: '600', letterSpacing: 1 },
  title: { color: ink, fontSize: 32, fontWeight: '700' },
  text: { color: ink, fontSize: 18, lineHeight: 27 },
  button: { marginTop: 12, padding: 16, borderRadius: 12, backgroundColor: amber, alignItems: 'center' },
  buttonText: { color: ink, fontSize: 18, fontWeight: '700' },
})
