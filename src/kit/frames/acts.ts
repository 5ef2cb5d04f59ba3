let count = 0

/** Counts that the user touches the screen or types into a search box. In browsers all keys and the wheel count too. */
export const markAct = () => void count++

interface Moment {
  time: number
  /** How often the user had acted until then. */
  acts: number
}

export const presentMoment = (): Moment => ({ time: Date.now(), acts: count })

/** How long a list looks after a row that the user has reached or pressed, in milliseconds. Later, a move would surprise. */
const PATIENCE = 3000

/** Whether the user has gone on since that moment: touched the screen, scrolled or typed. After `PATIENCE` this is assumed. */
export const isOver = ({ time, acts }: Moment) => acts !== count || Date.now() > time + PATIENCE
