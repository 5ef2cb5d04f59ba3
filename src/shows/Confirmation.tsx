import type { ReactNode } from 'react'
import { StyleSheet, View } from 'react-native'
import { MAX_CONTENT_WIDTH } from '../kit'

/** Holds the button below a list. Until something is chosen it can't be seen, but keeps its place. */
export const Confirmation = ({ isShown, children }: { isShown: boolean; children: ReactNode }) => (
  <View style={[styles.footer, !isShown && styles.hidden]}>{children}</View>
)

const styles = StyleSheet.create({
  footer: { width: '100%', maxWidth: MAX_CONTENT_WIDTH, alignSelf: 'center', padding: 20 },
  hidden: { opacity: 0 },
})
