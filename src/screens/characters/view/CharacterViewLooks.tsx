import type { ListRenderItem } from '@shopify/flash-list'
import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { AddRow, CardRow, EntityPreview, Placeholder } from '../../../cards'
import type { LookKind } from '../../../cards/looks/lookKinds'
import { characterTagOf, lookTagOf } from '../../../cards/pictureTags'
import { useOpenRecord } from '../../../cards/useOpenRecord'
import type { Production } from '../../../entities/shows'
import { LongList, MAX_CONTENT_WIDTH, ZelHeader } from '../../../kit'
import { getProdIdsByEpCharId } from '../../../repositories/characters'
import { useNavigate } from '../../../routes/useNavigate'
import { useSelectedProductions } from '../../../store/accessors'
import { useCanEdit } from '../../../store/rights'
import { useReading } from '../../../store/useReading'
import { changeCompare, prodCompare } from '../../../text/orderings'
import { getProductionName } from '../../../text/productionName'
import type { CharacterPageProps } from './CharacterViewScreen'

interface CharacterLooksProps extends CharacterPageProps {
  kind: LookKind
}

type Look = Awaited<ReturnType<typeof readLooks>>['looks'][number]

/** A row of an episode's card: its title, a look, or a note that there is none. */
type Line = { production: Production; isLast: boolean } & ({ title: string } | { look: Look } | { note: string })

/** What a character wears in each of the selected episodes that it is in. */
export function CharacterViewLooks({ kind, character }: CharacterLooksProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const canEdit = useCanEdit()[kind.department]
  const selected = useSelectedProductions()
  const selectedIds = selected.map(({ api_id }) => api_id)
  const { answer } = useReading(
    () => readLooks(kind, character.api_id, selectedIds),
    [kind.department, character.api_id, selectedIds],
  )
  const productions = answer && selected.filter(({ api_id }) => answer.prodIds.includes(api_id)).sort(prodCompare)

  function linesOf(production: Production): Line[] {
    const worn = answer!.looks.filter(({ prod_id }) => prod_id === production.api_id)
    const title = `${t('screens.characterView.changes.episode')} ${getProductionName(production)}`
    const rows = worn.map((look, index) => ({ production, look, isLast: index === worn.length - 1 }))
    const note = { production, note: t(kind.noneInEpisode).toUpperCase(), isLast: true }
    return [{ production, title, isLast: false }, ...(rows.length > 0 ? rows : [note])]
  }

  const renderLine: ListRenderItem<Line> = ({ item: line }) => (
    <CardRow isFirst={'title' in line} isLast={line.isLast}>
      {'title' in line && (
        <ZelHeader role="heading" aria-level={2} style={styles.title}>
          {line.title}
        </ZelHeader>
      )}
      {'note' in line && <Placeholder message={line.note} />}
      {'look' in line && <LookRow kind={kind} character={character} look={line.look} />}
    </CardRow>
  )

  return (
    <LongList
      data={productions?.flatMap(linesOf)}
      keyExtractor={(line) => ('look' in line ? line.look.id : `${Object.keys(line)} ${line.production.api_id}`)}
      getItemType={(line) => ('look' in line ? 'look' : 'title' in line ? 'title' : 'note')}
      renderItem={renderLine}
      contentContainerStyle={styles.list}
      ListHeaderComponent={
        canEdit ? (
          <View style={styles.content}>
            <AddRow
              disabled={productions?.length === 0}
              buttons={[
                [t(kind.addTitle).toUpperCase(), () => navigate(kind.addForm, { episodicCharacter: character })],
              ]}
            />
          </View>
        ) : null
      }
      ListEmptyComponent={
        productions?.length === 0 ? (
          <Placeholder message={t('placeholder.charEpisodeNotSelected').toUpperCase()} />
        ) : null
      }
    />
  )
}

function LookRow({ kind, character, look }: CharacterLooksProps & { look: Look }) {
  const { department, renameForm, tag, title } = kind
  const navigate = useNavigate()
  const openRecord = useOpenRecord()
  const canEdit = useCanEdit()[department]
  const { id, api_id, change_num, description, picture } = look
  const lookTag = lookTagOf(department, { id, api_id, change_num })
  return (
    <EntityPreview
      title={title(change_num)}
      uppercaseTitle
      picture={picture}
      canEdit={canEdit}
      addPictureParams={{
        department,
        tags: department === 'CM' ? [lookTag, characterTagOf(character)] : [lookTag],
      }}
      useNotes={description}
      onPressEdit={() => navigate(renameForm, { change: look, episodicCharacter: character })}
      onPressTitle={() => openRecord({ type: tag, id })}
    />
  )
}

/** The looks in those of the selected productions that the character is in. */
async function readLooks(kind: LookKind, episodicCharacterId: number, selectedIds: readonly number[]) {
  const prodIds = await getProdIdsByEpCharId(episodicCharacterId, selectedIds)
  const looks = await kind.readInEpisodes(episodicCharacterId, prodIds)
  const pictures = await kind.readThumbnails(looks.map(({ id }) => id))
  // The last photo that was marked as the main one stands for a look, else the first.
  const withPicture = looks.sort(changeCompare).map((look) => {
    const own = pictures.filter(({ change_id }) => change_id === look.id)
    return { ...look, picture: own.findLast(({ main_photo }) => main_photo === 1) ?? own[0] }
  })
  return { prodIds, looks: withPicture }
}

const styles = StyleSheet.create({
  list: { padding: 12 },
  content: { width: '100%', maxWidth: MAX_CONTENT_WIDTH, alignSelf: 'center' },
  title: { padding: 15 },
})
