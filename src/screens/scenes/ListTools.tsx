import { useState } from 'react'
import { StyleSheet, View } from 'react-native'
import { useTranslation } from 'react-i18next'
import { Button, Icon, type IconName, RadioTableTile, Sheet } from '../../kit'
import { useAppDispatch, useAppSelector } from '../../store/accessors'
import { filterSceneIndex, sortSceneIndex } from '../../store/commands/sceneCommands'
import { type DayFilter, type SceneSortKey, toggleSortSceneIndexOrder } from '../../store/lists/sceneIndex'

/** Two buttons: how the list is ordered, and the day whose scenes stand on top. */
export function ListTools() {
  return (
    <View style={styles.tools}>
      <SortTool />
      <FilterTool />
    </View>
  )
}

function SortTool() {
  const { t } = useTranslation()
  const dispatch = useAppDispatch()
  const sortBy = useAppSelector((state) => state.sceneIndex.sortBy)
  const options: Options<SceneSortKey> = [
    { value: 'name', label: t('sceneIndex.sceneTitle') },
    { value: 'shoot_day', label: t('sceneIndex.shootTitle') },
    { value: 'script_date', label: t('sceneIndex.scriptDayTitle') },
  ]
  const choose = (key: SceneSortKey) => dispatch(key === sortBy ? toggleSortSceneIndexOrder() : sortSceneIndex(key))
  return <Tool icon="sort" title={t('sceneIndex.sort')} options={options} value={sortBy} onChoose={choose} />
}

function FilterTool() {
  const { t } = useTranslation()
  const dispatch = useAppDispatch()
  const filterBy = useAppSelector((state) => state.sceneIndex.filterBy)
  const days: DayFilter[] = ['today', 'yesterday', 'tomorrow']
  const options = days.map((value) => ({ value, label: t(`sceneIndex.${value}Title`) }))
  const choose = (day: DayFilter) => dispatch(filterSceneIndex(day))
  return <Tool icon="filter" title={t('sceneIndex.filter')} options={options} value={filterBy} onChoose={choose} />
}

type Options<Value> = { value: Value; label: string }[]

interface ToolProps<Value> {
  icon: IconName
  title: string
  options: Options<Value>
  value: Value
  onChoose: (value: Value) => void
}

function Tool<Value>({ icon, title, options, value, onChoose }: ToolProps<Value>) {
  const [isOpen, setIsOpen] = useState(false)
  const close = () => setIsOpen(false)

  function choose(chosen: Value) {
    onChoose(chosen)
    close()
  }

  return (
    <>
      <Button aria-label={title} onPress={() => setIsOpen(true)} style={styles.tool}>
        <Icon name={icon} />
      </Button>
      <Sheet isOpen={isOpen} onClose={close} label={title}>
        <View style={styles.sheet}>
          <RadioTableTile title={title} optionList={options} value={value} onValueChange={choose} />
        </View>
      </Sheet>
    </>
  )
}

const styles = StyleSheet.create({
  tools: { flexDirection: 'row', gap: 12 },
  tool: { flex: 1 },
  sheet: { padding: 8 },
})
