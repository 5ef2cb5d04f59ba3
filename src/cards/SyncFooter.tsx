import { StyleSheet, View } from 'react-native'
import Animated from 'react-native-reanimated'
import { t } from '../text/i18n'
import { useCancelSyncPictures, useEpisodicSyncStatus, useSyncEpisodic, useSyncProgress } from '../store/syncAccessors'
import { isSyncingData, isSyncingPictures } from '../sync/syncState'
import { GRAY_BACKGROUND, OCEAN_BLUE, WHITE } from '../text/colours'
import { SaveButton } from '../kit/controls/buttons'
import { MAX_CONTENT_WIDTH } from '../kit/frames/layout'

/**
 * A button that starts a sync. While a sync exchanges data, a progress bar is shown instead. While it transfers photos,
 * a button that cancels the transfer is shown.
 */
export function SyncFooter() {
  return (
    <View style={styles.footer}>
      <View style={styles.content}>
        <SyncControl />
      </View>
    </View>
  )
}

function SyncControl() {
  const status = useEpisodicSyncStatus()
  const sync = useSyncEpisodic()
  const cancelPictures = useCancelSyncPictures()
  if (isSyncingData(status)) return <SyncProgressBar />
  return isSyncingPictures(status) ? (
    <SaveButton onPress={cancelPictures}>{t('screens.syncingStatus.cancelSyncingPictures').toUpperCase()}</SaveButton>
  ) : (
    <SaveButton onPress={() => void sync(false)}>{t('screens.syncingStatus.syncNow').toUpperCase()}</SaveButton>
  )
}

function SyncProgressBar() {
  const percent = useSyncProgress()
  return (
    <View
      role="progressbar"
      aria-label={t('labels.loading')}
      aria-valuenow={Math.round(percent)}
      aria-valuemin={0}
      aria-valuemax={100}
      style={styles.bar}
    >
      <Animated.View style={[styles.progress, { width: `${percent}%` }]} />
    </View>
  )
}

const styles = StyleSheet.create({
  footer: { backgroundColor: GRAY_BACKGROUND },
  content: {
    width: '100%',
    maxWidth: MAX_CONTENT_WIDTH,
    alignSelf: 'center',
    paddingVertical: 12,
    paddingHorizontal: 20,
  },
  bar: {
    height: 50,
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: OCEAN_BLUE,
    borderRadius: 25,
    backgroundColor: WHITE,
  },
  progress: {
    height: '100%',
    backgroundColor: OCEAN_BLUE,
    transitionProperty: 'width',
    transitionDuration: 300,
  } as object,
})
