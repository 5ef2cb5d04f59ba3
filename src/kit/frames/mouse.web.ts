import { useSyncExternalStore } from 'react'
import type * as phones from './mouse'

const mouse = matchMedia('(pointer: fine)')

function watch(tell: () => void) {
  mouse.addEventListener('change', tell)
  return () => mouse.removeEventListener('change', tell)
}

/** It may come and go: that of a tablet, too. */
export const useHasMouse: typeof phones.useHasMouse = () => useSyncExternalStore(watch, () => mouse.matches)

const around = (place: Element | null): Element[] => (place ? [place, ...around(place.parentElement)] : [])

const scrollsDown = (element: Element) =>
  element.scrollHeight > element.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(element).overflowY)

function scrollsSideways(element: Element) {
  const { overflowX, scrollSnapType } = getComputedStyle(element)
  // Pages turn whole.
  return element.scrollWidth > element.clientWidth + 1 && /auto|scroll/.test(overflowX) && scrollSnapType === 'none'
}

/** What lies in the middle of the window is what one reads. */
const findContent = () =>
  around(document.elementFromPoint(innerWidth / 2, innerHeight / 2)).findLast((element) => scrollsDown(element))

// The wheel moves what scrolls up and down below the mouse. Where nothing does, as in a bar of tabs, it moves that sideways, and
// beside a narrow column the column.
window.addEventListener('wheel', ({ target, deltaX, deltaY, ctrlKey }) => {
  const places = around(target as Element)
  if (deltaX || ctrlKey || places.some(scrollsDown)) return
  const strip = places.find(scrollsSideways)
  if (strip) strip.scrollBy({ left: deltaY })
  else findContent()?.scrollBy({ top: deltaY })
})

/** How far each key scrolls, in heights of what it moves. */
const KEYS: Record<string, number> = {
  PageDown: 0.9,
  PageUp: -0.9,
  ' ': 0.9,
  ArrowDown: 0.1,
  ArrowUp: -0.1,
  End: 1e5,
  Home: -1e5,
}

/** The space key presses a button, but not the tab that is on show: it was just chosen. A field needs all but two. */
function isMeantFor(target: Element, key: string) {
  if (key === ' ') return !target.matches('body, [aria-selected=true], [aria-current]')
  return target.matches('input, textarea') && !key.startsWith('Page')
}

// The browser scrolls only what the focus lies in, and has none before the first press.
function scrollWithKey(event: KeyboardEvent) {
  const { key, target, shiftKey, altKey, ctrlKey, metaKey } = event
  const control = target as Element
  if (!KEYS[key] || altKey || ctrlKey || metaKey || isMeantFor(control, key) || around(control).some(scrollsDown))
    return
  const content = findContent()
  if (!content) return
  event.preventDefault()
  const direction = key === ' ' && shiftKey ? -1 : 1
  content.scrollBy({ top: direction * KEYS[key] * content.clientHeight, behavior: 'smooth' })
}
// Text fields let no key through.
window.addEventListener('keydown', scrollWithKey, true)

// Icons say nothing to those who don't know them yet.
window.addEventListener('pointerover', ({ target }) => {
  const control = (target as Element).closest<HTMLElement>('[aria-label]')
  if (!control || control.textContent || control.querySelector('img') || control.matches('input, textarea')) return
  control.title = control.ariaLabel!
})
