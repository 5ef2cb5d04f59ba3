import { beforeEach, describe, expect, test, vi } from 'vitest'
import { Picture } from '../../entities/pictures'
import { sent } from '../../platform/reporting/errorService.node'
import { files, fileSystem } from '../../platform/storage/fileSystem.node'
import { readTestImage, testImage } from '../../platform/device/images.node'
import {
  getFilePathNoWatermarking,
  getPictureFileNamesForUserId,
  getPictureFilePath,
  isWatermarked,
  movePicture,
  pictureExists,
  PICTURES_FILE_PATH as folder,
  savePictureToApp,
  unlinkPicture,
  unlinkPicturesFolder,
  unlinkSmallCopies,
} from './pictureFiles'

const USER = 12

beforeEach(async () => {
  files.clear()
  sent.length = 0
  await fileSystem.makeFolder(folder)
})

function addFiles(...names: string[]) {
  for (const name of names)
    files.set(`${folder}/${name}`, testImage({ width: 1, height: 1, format: 'JPEG', content: name }))
}

const names = () => [...files.keys()].map((path) => path.replace(`${folder}/`, '')).sort()

describe('names', () => {
  test.each([
    ['a.jpg', 400, '400__a.jpg', '400__a-u12.jpg'],
    ['a.jpg', 800, '800__a.jpg', '800__a-u12.jpg'],
    ['a.jpg', 'FULL', 'a.jpg', 'a-u12.jpg'],
    ['a.jpg', 0, 'a.jpg', 'a-u12.jpg'],
    ['a.jpg', '', 'a.jpg', 'a-u12.jpg'],
    ['a.jpg', null, 'a.jpg', 'a-u12.jpg'],
    ['a.1.JPG', 400, '400__a.1.JPG', '400__a.1-u12.JPG'],
    ['a', 400, '400__a', '400__a-u12.'],
    ['🎬.jpg', 400, '400__🎬.jpg', '400__🎬-u12.jpg'],
  ] as const)('%s in size %s', (file_name, size, plain, watermarked) => {
    expect(getFilePathNoWatermarking(file_name, size)).toBe(`${folder}/${plain}`)
    expect(getPictureFilePath({ file_name }, size, true, USER)).toBe(`${folder}/${watermarked}`)
    expect(getPictureFilePath({ file_name }, size, false, USER)).toBe(`${folder}/${plain}`)
  })

  const elsewhere = ['../mlw-mobile.db', '..', '.', 'a/b.jpg', 'a\\b.jpg', 'new-12', 'Files-are-here']
  test.each([...elsewhere, '', null, 'a\0.jpg', '\ud83c.jpg', '\udfac.jpg'])(
    '%j leads to no file',
    async (file_name) => {
      addFiles('a.jpg', '400__a.jpg', '400__a-u12.jpg', 'new-12/photo.jpg', 'Files-are-here')
      files.set('/documents/mlw-mobile.db', new Uint8Array(1))
      const before = names()
      const bad = new Picture({ api_id: 1, file_name })
      const good = new Picture({ api_id: 1, file_name: 'a.jpg' })
      expect(await pictureExists(bad, 'FULL', false, USER)).toBeNull()
      expect(sent).toHaveLength(1)
      await expect(unlinkPicture(bad, USER)).rejects.toThrow()
      await unlinkSmallCopies([bad])
      await expect(movePicture(bad, 'b.jpg', false)).rejects.toThrow()
      await expect(movePicture(good, file_name!, false)).rejects.toThrow()
      expect(names()).toEqual(before)
    },
  )
})

describe('in a show with watermarks', () => {
  test('the show and the permission must both ask for them', () => {
    expect(isWatermarked({ watermark: 1 }, { watermark: 1 })).toBe(true)
    expect(isWatermarked({ watermark: 0 }, { watermark: 1 })).toBe(false)
    expect(isWatermarked({ watermark: 1 }, null)).toBe(false)
  })

  test.each([
    ['a photo from the server only with a watermark', {}, ['a.jpg', 'a-u12.jpg'], 'a-u12.jpg'],
    ['neither the file without a watermark nor the copy of another user', {}, ['a.jpg', 'a-u13.jpg'], null],
    ['an own photo without a watermark', { upload: 1 }, ['a.jpg', 'a-u12.jpg'], 'a.jpg'],
    ['an own photo without a watermark even after its upload', { uploaded_not_downloaded: 1 }, ['a.jpg'], 'a.jpg'],
    ['the watermarked copy once it is downloaded', { uploaded_not_downloaded: 1 }, ['a-u12.jpg'], 'a-u12.jpg'],
  ])('the user sees %s', async (_, state, here, shown) => {
    addFiles(...here)
    const picture = new Picture({ file_name: 'a.jpg', ...state })
    expect(await pictureExists(picture, 'FULL', true, USER)).toBe(shown && `${folder}/${shown}`)
  })

  test('a photo counts as downloaded when its small copy and a larger file are here', async () => {
    addFiles('400__a-u12.jpg', '800__a-u12.jpg', '400__b-u12.jpg', 'b-u12.jpg')
    addFiles(
      '400__no-u12.jpg',
      '800__small-u12.jpg',
      '400__other-u123.jpg',
      'other-u123.jpg',
      '400__plain.jpg',
      'plain.jpg',
    )
    expect(await getPictureFileNamesForUserId(USER)).toEqual(['400__a-u12.jpg', '400__b-u12.jpg'])
  })

  test('a changed photo is fetched again, and its old file is shown until then', async () => {
    addFiles('400__a-u12.jpg', '800__a-u12.jpg', '400__a.jpg')
    const picture = new Picture({ file_name: 'a.jpg', upload: 1 })
    await unlinkSmallCopies([picture])
    expect(names()).toEqual(['400__a.jpg', '800__a-u12.jpg'])
    expect(await getPictureFileNamesForUserId(USER)).toEqual([])
    expect(await pictureExists(picture, 800, true, USER)).toBe(`${folder}/800__a-u12.jpg`)
  })
})

describe('saving', () => {
  const photo = (extension: string | null, uri = `/cache/photo`) => {
    files.set(uri, testImage({ width: 4000, height: 3000, format: 'camera', content: 'coat' }))
    return { uri, extension }
  }

  test.each([
    ['JPEG', true, 'JPEG', 'JPEG', 'camera'],
    ['PNG', true, 'PNG', 'PNG', 'camera'],
    ['HEIC', true, 'jpg', 'JPEG', 'JPEG'],
    [null, true, 'jpg', 'JPEG', 'JPEG'],
    ['jpg', false, 'jpg', 'JPEG', null],
  ])('%s with full size %s', async (extension, keepFullSize, stored, copies, full) => {
    await unlinkPicturesFolder()
    const name = await savePictureToApp(photo(extension), keepFullSize)
    expect(name).toMatch(new RegExp(`^[0-9a-f-]{36}\\.${stored}$`))
    expect(readTestImage(getFilePathNoWatermarking(name, 400))).toMatchObject({
      width: 400,
      height: 300,
      format: copies,
    })
    expect(readTestImage(getFilePathNoWatermarking(name, 800))).toMatchObject({
      width: 800,
      height: 600,
      format: copies,
    })
    const path = getFilePathNoWatermarking(name)
    expect(full ? readTestImage(path) : files.has(path)).toEqual(
      full ? { width: 4000, height: 3000, format: full, content: 'coat' } : false,
    )
    expect(files.size).toBe(full ? 4 : 3)
  })

  test('a photo that fails leaves no files', async () => {
    files.set('/cache/broken.jpg', new Uint8Array(5))
    const saved = savePictureToApp({ uri: '/cache/broken.jpg', extension: 'jpg' }, true)
    await expect(saved).rejects.toMatchObject({ name: 'ResizePictureError', extra: { size: 800 } })
    expect([...files.keys()]).toEqual(['/cache/broken.jpg'])
  })
})

describe('moving', () => {
  const picture = new Picture({ api_id: 5, file_name: 'a.jpg', upload: 1 })

  test('takes along what is here, and leaves nothing older under the new name', async () => {
    addFiles('400__a.jpg', '800__a.jpg', 'ab.jpg', '800__b.jpg', 'b.jpg')
    await movePicture(picture, 'b.jpg', false)
    expect(names()).toEqual(['400__b.jpg', '800__b.jpg', 'ab.jpg'])
  })

  test('fails when nothing is here, or when a file stays behind', async () => {
    const extra = { pictureId: 5, oldFileName: 'a.jpg', newFileName: 'b.jpg', watermarkingEnabled: true }
    await expect(movePicture(picture, 'b.jpg', true)).rejects.toMatchObject({
      name: 'MovePictureNotFoundError',
      extra: { ...extra, existCount: 0, moved: { 400: false, 800: false, full: false } },
    })
    addFiles('400__a.jpg', '800__a.jpg')
    vi.spyOn(fileSystem, 'move').mockRejectedValueOnce(new Error('locked'))
    await expect(movePicture(picture, 'b.jpg', true)).rejects.toMatchObject({
      name: 'MovePictureError',
      extra: { ...extra, existCount: 2, moved: { 400: false, 800: true, full: false } },
    })
    expect(sent).toMatchObject([{ problem: { error: { name: 'MoveError', message: 'locked' } } }])
  })
})

test('deleting takes the plain and the watermarked files, and goes on after a failure', async () => {
  const picture = new Picture({ api_id: 5, file_name: 'a.jpg' })
  addFiles('400__a.jpg', '400__a-u12.jpg', '800__a-u12.jpg', 'a.jpg', 'ab.jpg')
  vi.spyOn(fileSystem, 'delete').mockRejectedValueOnce(new Error('locked'))
  await expect(unlinkPicture(picture, USER)).rejects.toMatchObject({
    name: 'UnlinkPictureError',
    extra: { msg: 'locked', pictureId: 5, sizes: [400] },
  })
  expect(names()).toEqual(['400__a.jpg', 'ab.jpg'])
  await unlinkPicture(picture, USER)
  expect(names()).toEqual(['ab.jpg'])
})
