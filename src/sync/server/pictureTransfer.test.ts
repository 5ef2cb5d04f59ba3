import { beforeAll, beforeEach, expect, test } from 'vitest'
import { Picture } from '../../entities/pictures'
import { deleteDb, startTransaction } from '../../database'
import { replaceSetting } from '../../platform/buildSettings'
import { sent as reports } from '../../platform/reporting/errorService.node'
import { files, fileSystem } from '../../platform/storage/fileSystem.node'
import { replaceNetwork } from '../../platform/network/httpFetch.node'
import { PICTURES_FILE_PATH } from '../../repositories/pictures'
import { downloadPictureToFile, uploadPicture } from './pictureTransfer'

const id = '2f1c1d0e-0000-4000-8000-000000000001'
const photo = new Uint8Array([0xff, 0xd8, 0xff, 0xe0, 1, 2, 3])
const at = (name: string) => `${PICTURES_FILE_PATH}/${name}`

let requests: Request[]

function answer(status: number, body: Uint8Array<ArrayBuffer> | string = '') {
  replaceNetwork(async (request) => {
    requests.push(request)
    return new Response(body, { status })
  })
}

const picture = new Picture({ id, api_id: 5, file_name: 'a.jpg' })

async function formOf(request: Request) {
  const parts = [...((await request.formData()) as unknown as Iterable<[string, File]>)]
  expect(parts.map(([name]) => name)).toEqual(['file', 'user_id', 'picture_id'])
  return parts.map(([, value]) => value)
}

const download = (picture: Picture, size: 400 | 'FULL' | null, watermark = false) =>
  downloadPictureToFile('token', picture, size, watermark, 12)

beforeAll(async () => {
  await deleteDb()
  await startTransaction((manager) => manager.save(picture))
  await fileSystem.makeFolder(PICTURES_FILE_PATH)
})

beforeEach(() => {
  requests = []
  reports.length = 0
  replaceSetting('AUTH_URL', 'https://server.example/')
  files.clear()
})

test.each([
  [400, false, '&size=400', '400__a.jpg'],
  ['FULL', true, '&size=FULL', 'a-u12.jpg'],
  [null, false, '', 'a.jpg'],
] as const)('downloads size %s, watermarked: %s', async (size, watermark, query, name) => {
  answer(200, photo)
  await expect(download(picture, size, watermark)).resolves.toEqual({ path: at(name), api_id: 5 })
  expect(requests[0]!.url).toBe(`https://server.example/?r=apiv6/picture&id=5${query}`)
  expect(requests[0]!.headers.get('Authorization')).toBe('Bearer token')
  expect([...files]).toEqual([[at(name), photo]])
})

test('a download that is refused, or no image, changes no file', async () => {
  files.set(at('400__a.jpg'), photo)
  answer(404, 'Not found')
  await expect(download(picture, 400)).rejects.toMatchObject({
    name: 'PictureDownloadError',
    extra: { pictureId: 5, status: 404 },
  })
  answer(200, '<html>Welcome to our Wi-Fi')
  await expect(download(picture, 400)).rejects.toThrow('no image')
  expect([...files]).toEqual([[at('400__a.jpg'), photo]])
})

test('photos that the server has not got are not asked for', async () => {
  answer(200, photo)
  await expect(download(new Picture({ id, upload: 0 }), 400)).rejects.toMatchObject({ extra: { id } })
  await expect(download(new Picture({ id, api_id: 5, upload: 1 }), 400)).rejects.toMatchObject({ extra: { api_id: 5 } })
  expect(requests).toEqual([])
})

test.each<[string, string[], object, string | null]>([
  ['the full-size file first', ['a.jpg', '800__a.jpg'], {}, 'a.jpg'],
  ['the large copy', ['800__a.jpg', '400__a.jpg', 'old.jpg'], { mobile_file_name: 'old.jpg' }, '800__a.jpg'],
  ['the large copy of an empty file', ['a.jpg (empty)', '800__a.jpg'], {}, '800__a.jpg'],
  ['files under the former name', ['800__old.jpg'], { mobile_file_name: 'old.jpg' }, '800__old.jpg'],
  ['no thumbnail at first', ['400__a.jpg'], { upload_attempts: 2 }, null],
  ['the thumbnail when nothing else is left', ['400__a.jpg'], { upload_attempts: 3 }, '400__a.jpg'],
])('an upload sends %s', async (_, names, fields, expected) => {
  for (const name of names) {
    const [fileName, isEmpty] = name.split(' ')
    files.set(at(fileName!), new TextEncoder().encode(isEmpty ? '' : fileName))
  }
  answer(200)
  const picture = new Picture({ id, file_name: 'a.jpg', upload: 1, uploaded_not_downloaded: 0, ...fields })
  const upload = uploadPicture('token', picture, 12)
  if (!expected) {
    await expect(upload).rejects.toMatchObject({ name: 'PictureFileNotFoundError', extra: { fileName: 'a.jpg' } })
    expect(requests).toEqual([])
    return
  }
  await upload
  const [file, ...others] = await formOf(requests[0]!)
  expect([file!.name, await file!.text()]).toEqual(['a.jpg', expected])
  expect(others).toEqual(['12', id])
  expect(reports.map(({ problem }) => problem)).toEqual(expected === '400__a.jpg' ? ['Uploading thumbnail'] : [])
})

test('only 200 counts as uploaded', async () => {
  files.set(at('a.jpg'), photo)
  answer(201)
  await expect(uploadPicture('token', picture, 12)).rejects.toMatchObject({
    name: 'PictureUploadError',
    extra: { pictureId: 5 },
  })
  expect((await formOf(requests[0]!)).slice(1)).toEqual(['12', '5'])
})
