import { fillSeason } from '../../server/demo/demoShows'
import { LocalServer } from '../../server/localServer'

/** Its first show is as large as a long season. */
export const server = new LocalServer({ fill: fillSeason, withControls: true })

/** Changes all costume items, props and set pieces, as another user. */
export function changeInventory(description: string) {
  const { rows, saveRow } = server.controls
  const stored = rows()
  for (const className of ['EpisodicItems', 'EpisodicProps', 'SetPieces']) {
    for (const { id } of stored[className]!) saveRow({ class: className, userId: 2, row: { id, description } })
  }
}

/** The number of the scene in which thirty principals are, each with a change, looks and four props. */
export const CROWDED = 'CROWD'

function crowdScene() {
  const { rows, saveRow } = server.controls
  const stored = rows()
  const save = (className: string, row: object) => saveRow({ class: className, userId: 1, row })
  const { id: scene_id, prod_id } = stored.Scenes![0]!
  save('Scenes', { id: scene_id, name: CROWDED })
  const cast = stored.Characters!.filter((character) => character.prod_id === prod_id).slice(0, 30)
  for (const [index, { id: char_id, episodic_character_id }] of cast.entries()) {
    save('EpisodicCharacters', { id: episodic_character_id, is_primary: 1 })
    const { id: char_scene_id } = save('CharScenes', { prod_id, scene_id, char_id })
    for (const look of ['Change', 'HaChange', 'MuChange']) {
      const { id: change_id } = save(`${look}s`, { prod_id, char_id, change_num: '7' })
      save(`${look}Scenes`, { prod_id, scene_id, change_id })
    }
    for (const { id: episodic_prop_id } of stored.EpisodicProps!.slice(4 * index, 4 * index + 4)) {
      const { id: prop_scene_id } = save('PropScenes', { prod_id, scene_id, episodic_prop_id })
      save('PropSceneCharScenes', { prod_id, prop_scene_id, char_scene_id })
    }
  }
}
crowdScene()
