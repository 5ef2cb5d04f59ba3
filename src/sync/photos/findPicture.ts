import type { PhotoRecord, PictureSize } from '../../repositories/pictures'
import { getPicture, isWatermarked, pictureExists } from '../../repositories/pictures'
import { isNetworkError } from '../../platform/reporting/appErrors'
import { getNetworkState } from '../../platform/network/network'
import { getSyncPhotosOnlyOnWifi, getWorkOfflineEnabled } from '../syncState'
import type { SyncCommand } from '../syncTypes'
import { downloadPicture } from './pictureCommands'

/** What shows a picture when the wanted size isn't here. A small copy would be a blur in a large one's place. */
const STAND_INS = { 400: [400, 800, 'FULL'], 800: [800, 'FULL'], FULL: ['FULL', 800, 400] } as const

type Wanted = Pick<PhotoRecord, 'id' | 'file_name' | 'upload' | 'uploaded_not_downloaded'>

/** The path of the file that shows the picture, null when there is none on the device. */
export const findPicture =
  (picture: Wanted, size: PictureSize): SyncCommand<string | null> =>
  async (_, getState) => {
    const { user, permissions, episodics, selectedEpisodic } = getState()
    const watermarked = isWatermarked(episodics[selectedEpisodic!], permissions)
    for (const each of STAND_INS[size]) {
      const path = await pictureExists(picture, each, watermarked, user.id)
      if (path) return path
    }
    return null
  }

/** Fetches the picture unless the user's settings forbid it. Then, and when the server hasn't got it, null. */
export const fetchPicture =
  (pictureId: string, size: PictureSize): SyncCommand<string | null> =>
  (dispatch, getState) =>
    oncePerFile(`${pictureId} ${size}`, async () => {
      if (!(await isFetchingAllowed(getState()))) return null
      const picture = await getPicture(pictureId)
      if (!picture?.api_id || picture.upload || picture.needs_upload) return null
      const { user, permissions, episodics, selectedEpisodic } = getState()
      if (!user.id) return null
      const watermarked = isWatermarked(episodics[selectedEpisodic!], permissions)
      return dispatch(downloadPicture(picture, size, watermarked, user.id))
    })

/** Files that no image could be drawn from, and that were fetched again since the start. */
const replaced = new Set<string>()

/** Replaces a file that no image can be drawn from, once per start: the server's may be no better. */
export const replaceFile =
  (pictureId: string, size: PictureSize): SyncCommand =>
  async (dispatch) => {
    const file = `${pictureId} ${size}`
    if (replaced.has(file)) return
    replaced.add(file)
    const path = await dispatch(fetchPicture(pictureId, size)).catch((error) => {
      if (!isNetworkError(error)) throw error
    })
    if (!path) replaced.delete(file)
  }

async function isFetchingAllowed(state: Parameters<typeof getWorkOfflineEnabled>[0]): Promise<boolean> {
  if (getWorkOfflineEnabled(state)) return false
  return !getSyncPhotosOnlyOnWifi(state) || (await getNetworkState()).type === 'wifi'
}

const AT_ONCE = 10
type Path = string | null
const wanted = new Map<string, Promise<Path>>()
const waiting: (() => void)[] = []
let running = 0

/** Screens that show the same file share its download. What was asked for last comes first: the rest may be out of sight. */
function oncePerFile(file: string, fetchFile: () => Promise<Path>): Promise<Path> {
  const known = wanted.get(file)
  if (known) return known
  const path = inTurn(fetchFile).finally(() => wanted.delete(file))
  wanted.set(file, path)
  return path
}

async function inTurn<T>(work: () => Promise<T>): Promise<T> {
  if (running === AT_ONCE) await new Promise<void>((resolve) => waiting.push(resolve))
  else running++
  try {
    return await work()
  } finally {
    const next = waiting.pop()
    if (next) next()
    else running--
  }
}
