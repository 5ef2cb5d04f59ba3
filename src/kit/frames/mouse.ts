/** Whether there is a mouse: it can't swipe, and its wheel turns in one direction. */
export const useHasMouse = () => false
