import { fileSystem } from '../../platform/storage/fileSystem'

const CHUNK_SIZE = 262_144

const TEXT = /"[^"\\]*(?:\\.[^"\\]*)*"/sy
const SCALAR = /[^\s,"{}[\]]+(?=[\s,}\]])/y
const TO_BRACKET = /[^"{}[\]]*(?:"[^"\\]*(?:\\.[^"\\]*)*"[^"{}[\]]*)*[{}[\]]/sy
const FROM_BRACKET_TO_BRACKET = new RegExp(`\\{${TO_BRACKET.source}`, TO_BRACKET.flags)

/**
 * Walks through a JSON file that is too large to be held in memory. It cuts out whole values, which JSON.parse reads:
 * together as fast as parsing all at once, while an event for each value would take many times as long.
 */
export class JsonReader {
  private readonly chunks: AsyncGenerator<Uint8Array>
  private readonly decoder = new TextDecoder()
  private text = ''
  private position = 0

  constructor(path: string) {
    this.chunks = fileSystem.readChunks(path, CHUNK_SIZE)
  }

  /** Lets go of the file, wherever the reading has ended. */
  async close(): Promise<void> {
    await this.chunks.return(undefined)
  }

  /** The function must read or skip the value of its key. */
  async readObject(readValue: (key: string) => Promise<void>): Promise<void> {
    await this.expect('{')
    while ((await this.peek()) !== '}') await readValue(JSON.parse(await this.take(TEXT)) as string)
    this.position++
  }

  /** Whether null stands in place of the next value. */
  async isNull(): Promise<boolean> {
    return (await this.peek()) === 'n'
  }

  /** The function must read or skip one item. */
  async readList(readItem: () => Promise<void>): Promise<void> {
    await this.expect('[')
    while ((await this.peek()) !== ']') await readItem()
    this.position++
  }

  /** The objects of a list, at most `size` at once. */
  async *readObjects<T>(size: number): AsyncGenerator<T[]> {
    await this.expect('[')
    let objects: T[] = []
    while ((await this.peek()) === '{') {
      objects.push(await this.readNextObject<T>())
      if (objects.length === size) {
        yield objects
        objects = []
      }
    }
    await this.expect(']')
    if (objects.length > 0) yield objects
  }

  /** At once when it holds no objects or lists of its own, which is a third quicker. */
  private async readNextObject<T>(): Promise<T> {
    const piece = await this.take(FROM_BRACKET_TO_BRACKET)
    if (piece.endsWith('}')) return JSON.parse(piece) as T
    this.position -= piece.length
    return this.readValue()
  }

  async readValue<T>(): Promise<T> {
    const pieces: string[] = []
    await this.scanValue((piece) => pieces.push(piece))
    return JSON.parse(pieces.join('')) as T
  }

  async skipValue(): Promise<void> {
    await this.scanValue(() => {})
  }

  private async scanValue(keep: (piece: string) => void): Promise<void> {
    const first = await this.peek()
    if (first !== '{' && first !== '[') return keep(await this.take(first === '"' ? TEXT : SCALAR))
    let depth = 0
    do {
      const piece = await this.take(TO_BRACKET)
      depth += piece.endsWith('{') || piece.endsWith('[') ? 1 : -1
      keep(piece)
    } while (depth > 0)
  }

  private async expect(character: string): Promise<void> {
    const found = await this.peek()
    if (found !== character) throw new SyntaxError(`Expected ${character} in the file, found ${found}`)
    this.position++
  }

  /** The next character that isn't white space or a separator. */
  private async peek(): Promise<string> {
    for (;;) {
      for (; this.position < this.text.length; this.position++) {
        const character = this.text[this.position]!
        if (!' \n\r\t,:'.includes(character)) return character
      }
      await this.readOn()
    }
  }

  private async take(pattern: RegExp): Promise<string> {
    for (;;) {
      pattern.lastIndex = this.position
      if (pattern.test(this.text)) {
        const taken = this.text.slice(this.position, pattern.lastIndex)
        this.position = pattern.lastIndex
        return taken
      }
      await this.readOn()
    }
  }

  private async readOn(): Promise<void> {
    const { value, done } = await this.chunks.next()
    if (done) throw new SyntaxError('The file ends in the middle of its JSON')
    this.text = this.text.slice(this.position) + this.decoder.decode(value, { stream: true })
    this.position = 0
  }
}
