import type * as phones from './pressQueue'

// Browsers hand over each event alone, and React renders before the next one.

export const PressQueue = () => null
export const useInTurn: typeof phones.useInTurn = (press) => press
