import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { CharacterNumber, RecordView } from '../../../cards'
import { LOOK_SCREENS } from '../../../cards/looks/lookKinds'
import type { DepartmentAbbrev } from '../../../entities/departments/departmentList'
import { ZelHeader } from '../../../kit'
import { getEpisodicCharacterFromDb, getEpisodicCharacterIdsForProductions } from '../../../repositories/characters'
import { isSingleTraditionalEpisodic } from '../../../repositories/sql/characterNumbers'
import { useSelectedDepartments, useSelectedEpisodic, useSelectedProductionIds } from '../../../store/accessors'
import { CharacterViewTabs } from '../../../store/choices/viewChoices'
import { useReading } from '../../../store/useReading'
import { FOOTER_COLOR_CHARACTER, TAB_CHARACTER } from '../../../text/colours'
import { useAdaptiveHeaderText } from '../useAdaptiveHeaderText'
import { CharacterViewItems, CharacterViewProps } from './CharacterClosets'
import { CharacterViewDetails } from './CharacterViewDetails'
import { CharacterViewGallery } from './gallery/CharacterViewGallery'
import { CharacterViewLooks } from './CharacterViewLooks'
import { CharacterViewScenes } from './CharacterViewScenes'

/** With the number that all pages show: "MULTI" when each episode has its own. */
export type ShownCharacter = NonNullable<Awaited<ReturnType<typeof readCharacter>>>

export interface CharacterPageProps {
  character: ShownCharacter
}

/** A character of the show, and steps through those of the selected episodes. */
export function CharacterViewScreen() {
  const productionIds = useSelectedProductionIds()
  const perProduction = isSingleTraditionalEpisodic(useSelectedEpisodic(), productionIds)
  const { latest: ids } = useReading(
    () => getEpisodicCharacterIdsForProductions(productionIds, perProduction),
    [productionIds, perProduction],
  )
  return (
    <RecordView
      view="CharacterView"
      ids={ids ?? []}
      read={readCharacter}
      title={(character) => <CharacterFooter character={character} />}
      tabs={useCharacterTabs()}
      pageProps={(character) => ({ character })}
      colors={{ line: FOOTER_COLOR_CHARACTER, tab: TAB_CHARACTER }}
    />
  )
}

async function readCharacter(episodicCharacterId: number) {
  const character = await getEpisodicCharacterFromDb(episodicCharacterId)
  return (
    character && {
      ...character,
      api_id: episodicCharacterId,
      char_num: character.char_num_by_prod ? 'MULTI' : character.char_num,
    }
  )
}

const HairLooks = (props: CharacterPageProps) => <CharacterViewLooks kind={LOOK_SCREENS.HA} {...props} />
const MakeupLooks = (props: CharacterPageProps) => <CharacterViewLooks kind={LOOK_SCREENS.MU} {...props} />
const Changes = (props: CharacterPageProps) => <CharacterViewLooks kind={LOOK_SCREENS.CM} {...props} />

/** In the order in which they stand, those of a department only when it is selected. */
const TABS = [
  { tab: CharacterViewTabs.Details, title: 'details.title', contentElement: CharacterViewDetails },
  { tab: CharacterViewTabs.Scenes, title: 'scenes.title', contentElement: CharacterViewScenes },
  { tab: CharacterViewTabs.HairLooks, title: 'looks.ha_title', department: 'HA', contentElement: HairLooks },
  { tab: CharacterViewTabs.MakeupLooks, title: 'looks.mu_title', department: 'MU', contentElement: MakeupLooks },
  { tab: CharacterViewTabs.Changes, title: 'changes.title', department: 'CM', contentElement: Changes },
  { tab: CharacterViewTabs.CostumeCloset, title: 'items.title', department: 'CM', contentElement: CharacterViewItems },
  { tab: CharacterViewTabs.PropsCloset, title: 'props.title', department: 'PR', contentElement: CharacterViewProps },
  { tab: CharacterViewTabs.Gallery, title: 'gallery.title', contentElement: CharacterViewGallery },
] as const

function useCharacterTabs() {
  const { t } = useTranslation()
  const selected = useSelectedDepartments()
  const isOffered = (entry: { tab: CharacterViewTabs; department?: DepartmentAbbrev }) =>
    entry.tab === CharacterViewTabs.Gallery
      ? selected.join() !== 'SET'
      : !entry.department || selected.includes(entry.department)
  return TABS.filter(isOffered).map(({ tab, title, contentElement }) => ({
    key: String(tab),
    title: t(`screens.characterView.${title}`),
    contentElement,
  }))
}

/** "(2) Zoë", or "Dock workers (12)" */
function CharacterFooter({ character }: CharacterPageProps) {
  const { char_num, char_count, first_name, is_primary } = character
  const name = first_name ?? ''
  const { isLong, textProps } = useAdaptiveHeaderText(name)
  const badge = isLong ? styles.small : styles.large
  return (
    <View style={styles.title}>
      {Boolean(is_primary) && (
        <CharacterNumber charNum={char_num} containerStyle={badge} style={{ fontSize: isLong ? 14 : 18 }} />
      )}
      <ZelHeader role="heading" {...textProps}>
        {!is_primary && char_count ? `${name} (${char_count})` : name}
      </ZelHeader>
    </View>
  )
}

const styles = StyleSheet.create({
  title: { flex: 1, flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  large: { height: 31, minWidth: 42 },
  small: { height: 24, minWidth: 34 },
})
