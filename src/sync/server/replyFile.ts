import { captureException } from '../../platform/reporting/errorReporting'
import { fileSystem } from '../../platform/storage/fileSystem'
import { randomUUID } from '../../platform/uuid'

const PREFIX = 'reply-'

let cleaning: Promise<void> | undefined

/** A new path for a reply. Whoever asks for it deletes the file, unless the application ends before: then it goes here. */
export async function replyFile(extension = ''): Promise<string> {
  await (cleaning ??= removeFormerReplies().catch(captureException))
  return `${fileSystem.cache}/${PREFIX}${randomUUID()}${extension}`
}

async function removeFormerReplies(): Promise<void> {
  for (const name of await fileSystem.list(fileSystem.cache)) {
    if (name.startsWith(PREFIX)) await fileSystem.delete(`${fileSystem.cache}/${name}`)
  }
}
