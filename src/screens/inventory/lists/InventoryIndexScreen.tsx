import { useIsFocused } from '@react-navigation/native'
import { useEffect, useEffectEvent, useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { IndexScreen, type IndexSection } from '../../../cards/indexes'
import { BarCodeScannerModal } from '../../../cards/pictures'
import { UniversalSearchResult } from '../../../cards/search'
import { DEPARTMENTS_BY_ID, getDepartmentId } from '../../../entities/departments/departmentList'
import { commonStyles, Icon, Touchable, TOUCH_SIZE } from '../../../kit'
import { completeInventoryOwners, type SearchResult } from '../../../repositories/search'
import { useNavigate } from '../../../routes/useNavigate'
import {
  useSelectedDepartments,
  useSelectedEpisodicId,
  useSelectedInventoryDepartmentsWithEditPerms,
} from '../../../store/accessors'
import { INVENTORY_BG, WHITE } from '../../../text/colours'
import { useDeleteThing } from './useDeleteThing'
import { type Holder, useInventorySearch, useThingsOf, useUnassigned } from './useInventoryIndex'

/** What the show has: things that nobody has, the closets of the characters, and the sets. One of these is open at a time. */
export function InventoryIndexScreen() {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const editable = useSelectedInventoryDepartmentsWithEditPerms()
  const search = useInventorySearch()
  const { query, closets = [], sets = [] } = search.found ?? {}
  const [toggled, setToggled] = useState<string[]>([])
  const [openKey, setOpenKey] = useState<string>()
  useFreshStart(search.search)

  // What was searched shows; else the things that nobody has only when they are wanted.
  const isOpen = (section: string) => toggled.includes(section) === (section === 'unassigned' && !query)
  const toggle = (section: string) =>
    setToggled(toggled.includes(section) ? toggled.filter((other) => other !== section) : [...toggled, section])

  const holders = [...(isOpen('closets') ? closets : []), ...(isOpen('sets') ? sets : [])]
  const open = holders.find(({ key }) => key === openKey) ?? (query && holders.length === 1 ? holders[0] : undefined)
  const things = useThingsOf(open)
  const unassigned = useUnassigned(search.found, isOpen('unassigned'))

  const titleOf = (section: string, text: string) => ({
    text,
    isOpen: isOpen(section),
    color: INVENTORY_BG,
    onPress: () => toggle(section),
  })

  /** Below the one that is open stands what it holds. */
  function sectionsOf(section: string, text: string, all: Holder[]): IndexSection<SearchResult>[] {
    if (all.length === 0) return []
    const place = open ? all.indexOf(open) : -1
    const rows = all.map(({ record }) => record)
    const title = titleOf(section, text)
    if (place < 0) return [{ key: section, title, rows }]
    return [
      { key: section, title, rows: rows.slice(0, place + 1) },
      { key: `${section} things`, rows: things ?? [], note: things?.length === 0 ? emptyText(open!) : undefined },
      { key: `${section} rest`, rows: rows.slice(place + 1) },
    ]
  }

  function emptyText({ record }: Holder): string {
    if (record.type === 'set') return t('screens.inventoryIndex.noResultsSets')
    const lines = [
      editable.includes('CM') && t('screens.inventoryIndex.noResultsCostumes'),
      editable.includes('PR') && t('screens.inventoryIndex.noResultsProps'),
    ]
    return lines.filter(Boolean).join('\n')
  }

  const hasUnassigned = !query || unassigned.length > 0
  const title = titleOf('unassigned', t('screens.inventoryIndex.unassignedInventory'))
  const sections = [
    ...(hasUnassigned ? [{ key: 'unassigned', title, rows: unassigned }] : []),
    ...sectionsOf('closets', t('screens.inventoryIndex.characterClosets'), closets),
    ...sectionsOf('sets', t('screens.inventoryIndex.sets'), sets),
  ]
  const add = () => navigate('InventoryForm', { inventoryId: '', department: getDepartmentId(editable[0]!) })
  return (
    <IndexScreen
      title={t('screens.inventoryIndex.title')}
      headerRight={editable.length > 0 && <Icon name="plus" size={26} />}
      headerRightLabel={t('actions.add')}
      onHeaderRightPress={editable.length > 0 ? add : undefined}
      search={search}
      placeholder={t('search.queryPlaceholder.inventory')}
      besideSearch={<BarCodeScannerModal scannerOnSearchBar onUseCode={search.search} />}
      sections={search.found && sections}
      renderRow={(record) => {
        if (record.type === 'inventory') return <ThingRow thing={record} query={search.foundQuery} />
        const key = `${record.type} ${record.id}`
        const isHolderOpen = key === open?.key
        return (
          <HolderRow
            record={record}
            query={search.foundQuery}
            isOpen={isHolderOpen}
            onToggle={() => setOpenKey(isHolderOpen ? undefined : key)}
          />
        )
      }}
    />
  )
}

/** Whoever comes back begins with the whole inventory. */
function useFreshStart(search: (text: string) => void) {
  const isFocused = useIsFocused()
  const episodicId = useSelectedEpisodicId()!
  const empty = useEffectEvent(() => search(''))
  useEffect(() => {
    if (!isFocused) return
    empty()
    // Only searches need it. The next visit tries again.
    completeInventoryOwners(episodicId).catch(() => {})
  }, [isFocused, episodicId])
}

function ThingRow({ thing, query }: { thing: SearchResult; query: string }) {
  const { t } = useTranslation()
  const editable = useSelectedInventoryDepartmentsWithEditPerms()
  const selected = useSelectedDepartments().filter((department) => ['CM', 'PR', 'SET'].includes(department))
  const remove = useDeleteThing()
  const canDelete = editable.includes(DEPARTMENTS_BY_ID.get(Number(thing.department))!.abbrev)
  return (
    <UniversalSearchResult
      item={thing}
      query={query}
      hideDepartment={selected.length < 2}
      action={
        canDelete
          ? { action: 'delete', label: t('labels.delete', { name: thing.name }), onAction: () => remove(thing) }
          : undefined
      }
    />
  )
}

interface HolderRowProps {
  record: SearchResult
  query: string
  isOpen: boolean
  onToggle: () => void
}

/** A character or a set. The chevron shows what it holds. */
function HolderRow({ record, query, isOpen, onToggle }: HolderRowProps) {
  const { t } = useTranslation()
  const name = record.type === 'set' ? record.name : record.char_first_name
  return (
    <View style={[commonStyles.horizontalView, styles.holder]}>
      <View style={commonStyles.flexContainer}>
        <UniversalSearchResult item={record} query={query} />
      </View>
      <Touchable
        aria-label={t('labels.showDetails', { name })}
        aria-expanded={isOpen}
        onPress={onToggle}
        style={[commonStyles.cardBottomBorder, styles.chevron]}
      >
        <Icon name={isOpen ? 'up' : 'down'} size={20} />
      </Touchable>
    </View>
  )
}

const styles = StyleSheet.create({
  holder: { alignItems: 'stretch', backgroundColor: WHITE },
  chevron: { alignItems: 'center', justifyContent: 'center', width: TOUCH_SIZE + 8, outlineOffset: -3 },
})
