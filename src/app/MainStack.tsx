import { StyleSheet, View } from 'react-native'
import { useSavingOnLeave, useSendingLeftTexts, useTellingLostNotes } from '../cards'
import { hiddenPage } from '../kit/controls/focus'
import { createStack } from '../kit/createStack'
import type { MainRoutes } from '../routes'
import { ResetSearchProgress } from '../screens/home'
import { useAppSelector } from '../store/accessors'
import { getResettingSearch } from '../store/commands/searchReset'
import { BottomTabs } from './BottomTabs'
import { forms, views } from './subjects'
import { exampleScreens } from './testHooks'

const Stack = createStack<MainRoutes>('BottomTabs', { BottomTabs, ...forms, ...views, ...exampleScreens })

/** The screens for signed-in users. `ResetSearchProgress` covers them while the search table of the characters is rebuilt. */
export function MainStack() {
  const isResetting = useAppSelector(getResettingSearch)
  useSavingOnLeave()
  useSendingLeftTexts()
  useTellingLostNotes()
  return (
    <View style={styles.fill}>
      <View style={[styles.fill, isResetting && hiddenPage]}>
        <Stack />
      </View>
      {isResetting && <ResetSearchProgress />}
    </View>
  )
}

const styles = StyleSheet.create({ fill: { flex: 1 } })
