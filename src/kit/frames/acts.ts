let count = 0

/** Returns how often the user has touched the screen or typed into a search box. In browsers all keys and the wheel count too. */
export const countActs = () => count

export const markAct = () => void count++
