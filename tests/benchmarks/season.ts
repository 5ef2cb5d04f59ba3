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
