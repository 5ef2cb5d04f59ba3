import { useSyncExternalStore } from 'react'

/** What a component that is mounted once shows, or null. Anything in the application may set it. */
export function createShown<T>() {
  let shown: T | null = null
  let redraw = () => {}
  const get = () => shown
  function watch(onChange: () => void) {
    redraw = onChange
    return () => {
      redraw = () => {}
    }
  }
  return {
    get,
    set(value: T | null) {
      shown = value
      redraw()
    },
    useShown: () => useSyncExternalStore(watch, get),
  }
}
