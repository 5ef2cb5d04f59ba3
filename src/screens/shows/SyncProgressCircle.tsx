import { StyleSheet, View } from 'react-native'
import Svg, { Circle } from 'react-native-svg'
import { t } from '../../text/i18n'
import { commonStyles, Logo } from '../../kit'
import { useSyncProgress } from '../../store/syncAccessors'
import { OCEAN_BLUE } from '../../text/colours'

interface Props {
  size: number
  onFailed?: () => void
}

/** The progress of a sync, as a ring that fills clockwise from the top. */
export function SyncProgressCircle({ size, onFailed }: Props) {
  const percent = useSyncProgress(undefined, onFailed)
  const width = size > 200 ? 8 : 4
  const radius = (size - width) / 2
  const length = 2 * Math.PI * radius
  return (
    <View
      role="progressbar"
      aria-label={t('labels.loading')}
      aria-valuenow={Math.round(percent)}
      aria-valuemin={0}
      aria-valuemax={100}
      style={[commonStyles.shadow, styles.center, round(size)]}
    >
      <Svg width={size} height={size} style={StyleSheet.absoluteFill}>
        <Circle
          cx={size / 2}
          cy={size / 2}
          r={radius}
          fill="none"
          stroke={OCEAN_BLUE}
          strokeWidth={width}
          strokeLinecap="round"
          strokeDasharray={length}
          strokeDashoffset={length * (1 - percent / 100)}
          transform={`rotate(-90 ${size / 2} ${size / 2})`}
        />
      </Svg>
      <View style={[commonStyles.shadowDark, styles.center, round(0.65 * size)]}>
        <Logo size={0.3 * size} />
      </View>
    </View>
  )
}

const round = (size: number) => ({ width: size, height: size, borderRadius: size / 2 })

const styles = StyleSheet.create({ center: { alignItems: 'center', justifyContent: 'center' } })
