import { StyleSheet, View } from 'react-native'
import type { PictureMap } from '../inventory/pictureMap'
import { CharacterDisplay, type FoundRecord, InventoryDisplay, SceneDisplay } from './displays'
import { InventoryPhoto } from './InventoryPhoto'

// How searchable lists draw what can be chosen.

interface PickerRow {
  item: FoundRecord
  query: string
}

export const renderScenes = ({ item, query }: PickerRow) => <SceneDisplay data={item} query={query} />
export const renderCharacter = ({ item, query }: PickerRow) => <CharacterDisplay data={item} query={query} />

/** With photos when there is a map of them. */
export const renderInventory = ({ item, query, pictureMap }: PickerRow & { pictureMap?: PictureMap }) => (
  <View style={styles.row}>
    {pictureMap && <InventoryPhoto item={item} pictureMap={pictureMap} />}
    <View style={styles.texts}>
      <InventoryDisplay data={item} query={query} />
    </View>
  </View>
)

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12 },
  texts: { flex: 1, gap: 4 },
})
