export class Clock {
  /** the last moment given */
  last = 0
  /** how far it is ahead of its source */
  offset = 0

  constructor(private readonly source: () => number) {}

  now(): number {
    return this.source() + this.offset
  }

  /** A moment after all former ones, also when the source stands still or runs backwards. */
  tick(): number {
    this.last = Math.max(this.last + 1, Math.floor(this.now()))
    return this.last
  }
}
