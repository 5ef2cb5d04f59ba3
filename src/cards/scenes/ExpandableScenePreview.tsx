import { useRef, useState } from 'react'
import { type LayoutChangeEvent, type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle } from 'react-native'
import { useTranslation } from 'react-i18next'
import { Icon, Touchable, TOUCH_SIZE, useRowState, ZelText } from '../../kit'
import type { SceneRecord } from '../../repositories/scenes'
import { useToday } from '../../store/useToday'
import { GRAY_DARK_BACKGROUND, GRAY_PAST } from '../../text/colours'
import { getSceneLocationFromDetails, getSceneNumberFromDetails, isShotBeforeToday } from '../../text/sceneTexts'
import { ScriptDayScriptDateRow } from '../ScriptDayScriptDateRow'

export type PreviewedScene = Pick<
  SceneRecord,
  | 'api_id'
  | 'scene_number'
  | 'intExt'
  | 'location'
  | 'description'
  | 'shoot_day'
  | 'shoot_time'
  | 'script_day'
  | 'script_month'
  | 'script_year'
>

interface ExpandableScenePreviewProps {
  scene: PreviewedScene
  /** A press on the number or the location. */
  onClicked: () => void
  style?: StyleProp<ViewStyle>
  hideSeperator?: boolean
}

/** Which scene a row of a list is about, in as few lines as possible. What doesn't fit unfolds. */
export function ExpandableScenePreview({ scene, onClicked, style, hideSeperator }: ExpandableScenePreviewProps) {
  const { t } = useTranslation()
  const [isExpanded, setExpanded] = useRowState(scene.api_id, false)
  const [isLocationCut, setLocationCut] = useState(false)
  const [isDescriptionCut, setDescriptionCut] = useState(false)
  const canUnfold = isLocationCut || isDescriptionCut
  const toggle = () => setExpanded(canUnfold && !isExpanded)
  const past = isShotBeforeToday(scene, useToday()) && styles.past
  return (
    <View>
      <View style={[styles.top, style]}>
        <Touchable role="link" onPress={onClicked} style={styles.number}>
          <ZelText bold style={[styles.numberText, past]}>
            {getSceneNumberFromDetails(scene)}
          </ZelText>
        </Touchable>
        <View style={styles.texts}>
          <Touchable role="link" onPress={onClicked} style={styles.text}>
            <FoldedText
              text={getSceneLocationFromDetails(scene)}
              isExpanded={isExpanded}
              onMeasure={setLocationCut}
              bold
            />
          </Touchable>
          {Boolean(scene.description) && (
            <Touchable onPress={toggle} aria-expanded={isExpanded} style={styles.text}>
              <FoldedText
                text={scene.description!}
                isExpanded={isExpanded}
                onMeasure={setDescriptionCut}
                style={[styles.description, past]}
              />
            </Touchable>
          )}
        </View>
        {(canUnfold || isExpanded) && (
          <Touchable
            aria-label={t('labels.showDetails', { name: scene.scene_number })}
            aria-expanded={isExpanded}
            onPress={toggle}
            style={styles.chevron}
          >
            <Icon name={isExpanded ? 'up' : 'down'} />
          </Touchable>
        )}
      </View>
      <ScriptDayScriptDateRow scene={scene} />
      {!hideSeperator && <View style={styles.line} />}
    </View>
  )
}

interface FoldedTextProps {
  text: string
  isExpanded: boolean
  /** Told whether one line holds less than the whole text. */
  onMeasure: (isCut: boolean) => void
  bold?: boolean
  style?: StyleProp<TextStyle>
}

/** One line, or all. Browsers don't tell how many lines a text has: an unseen copy shows how high all of them are. */
function FoldedText({ text, isExpanded, onMeasure, bold, style }: FoldedTextProps) {
  const heights = useRef({ line: Infinity, whole: 0 })

  function measure(heights: { line: number; whole: number }, part: 'line' | 'whole', event: LayoutChangeEvent) {
    heights[part] = event.nativeEvent.layout.height
    onMeasure(heights.whole > heights.line * 1.5)
  }

  return (
    <View style={styles.folded}>
      <ZelText
        bold={bold}
        numberOfLines={isExpanded ? undefined : 1}
        onLayout={(event) => isExpanded || measure(heights.current, 'line', event)}
        style={style}
      >
        {text}
      </ZelText>
      <View aria-hidden style={styles.copy}>
        <ZelText bold={bold} onLayout={(event) => measure(heights.current, 'whole', event)} style={style}>
          {text}
        </ZelText>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  top: { flexDirection: 'row', columnGap: 12, paddingTop: 8 },
  number: { minHeight: TOUCH_SIZE },
  numberText: { fontSize: 18 },
  texts: { flex: 1, minHeight: TOUCH_SIZE },
  text: { justifyContent: 'center', minHeight: 24 },
  description: { fontStyle: 'italic' },
  past: { color: GRAY_PAST },
  chevron: { alignItems: 'center', width: TOUCH_SIZE, height: TOUCH_SIZE },
  // The copy would make the list longer.
  folded: { overflow: 'hidden' },
  copy: { position: 'absolute', top: 0, left: 0, right: 0, opacity: 0, pointerEvents: 'none' },
  line: { height: 2, marginTop: 8, backgroundColor: GRAY_DARK_BACKGROUND },
})
