import { CharacterDisplay, type FoundRecord, InventoryDisplay, SceneDisplay } from './displays'

// How searchable lists draw what can be chosen.

interface PickerRow {
  item: FoundRecord
  query: string
}

export const renderScenes = ({ item, query }: PickerRow) => <SceneDisplay data={item} query={query} />
export const renderCharacter = ({ item, query }: PickerRow) => <CharacterDisplay data={item} query={query} />
export const renderInventory = ({ item, query }: PickerRow) => <InventoryDisplay data={item} query={query} />
