import { t } from '../../../text/i18n'
import { IndexScreen, useIndexSearch } from '../../../cards/indexes'
import { UniversalSearchResult } from '../../../cards/search'
import { getAllSetsForEpisodic, searchSets } from '../../../repositories/search'
import { useSelectedEpisodicId } from '../../../store/accessors'

/** All sets of the show. */
export function SetIndexScreen() {
  const episodicId = useSelectedEpisodicId()!
  const search = useIndexSearch((query) => (query ? searchSets(query, episodicId) : getAllSetsForEpisodic(episodicId)))
  return (
    <IndexScreen
      title={t('screens.setIndex.title')}
      search={search}
      placeholder={t('search.queryPlaceholder.set')}
      sections={search.found && [{ key: 'sets', rows: search.found }]}
      renderRow={(set) => <UniversalSearchResult item={set} query={search.foundQuery} />}
    />
  )
}
