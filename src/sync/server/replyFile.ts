import { captureException } from '../../platform/reporting/errorReporting'
import { fileSystem } from '../../platform/storage/fileSystem'
import { randomUUID } from '../../platform/uuid'

const PREFIX = 'reply-'

let cleaning: Promise<void> | undefined

/**
 * Returns a new path for the file of a reply. The caller deletes this file. The first call also deletes the files that were
 * left when the application last ended.
 */
export async function replyFile(extension = ''): Promise<string> {
  await (cleaning ??= removeFormerReplies().catch(captureException))
  return `${fileSystem.cache}/${PREFIX}${randomUUID()}${extension}`
}

async function removeFormerReplies(): Promise<void> {
  for (const name of await fileSystem.list(fileSystem.cache)) {
    if (name.startsWith(PREFIX)) await fileSystem.delete(`${fileSystem.cache}/${name}`)
  }
}
