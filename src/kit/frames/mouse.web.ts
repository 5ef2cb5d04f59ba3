import { useSyncExternalStore } from 'react'
import type * as phones from './mouse'

const mouse = matchMedia('(pointer: fine)')

function watch(tell: () => void) {
  mouse.addEventListener('change', tell)
  return () => mouse.removeEventListener('change', tell)
}

/** It may come and go: that of a tablet, too. */
export const useHasMouse: typeof phones.useHasMouse = () => useSyncExternalStore(watch, () => mouse.matches)

window.addEventListener('pointerover', ({ target, pointerType }) => {
  // A laptop may have a touchscreen too: the styles of the page ask for what is used at the moment.
  document.documentElement.dataset.pointer = pointerType
  // Icons say nothing to those who don't know them yet.
  const control = (target as Element).closest<HTMLElement>('[aria-label]')
  if (!control || control.textContent || control.querySelector('img') || control.matches('input, textarea')) return
  control.title = control.getAttribute('aria-label')!
})

// The browser scrolls only what lies below the mouse, or around the focus. But most screens are a narrow column, and nothing has
// the focus before the first press: then the wheel and the keys move what one reads, which lies in the middle of the window.

const findContent = () => around(document.elementFromPoint(innerWidth / 2, innerHeight / 2)).findLast(scrollsDown)

const around = (place: Element | null): Element[] => (place ? [place, ...around(place.parentElement)] : [])

const scrollsDown = (element: Element) =>
  element.scrollHeight > element.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(element).overflowY)

function scrollsSideways(element: Element) {
  const { overflowX, scrollSnapType } = getComputedStyle(element)
  // Pages turn whole.
  return element.scrollWidth > element.clientWidth + 1 && /auto|scroll/.test(overflowX) && scrollSnapType === 'none'
}

function scrollByWheel({ target, deltaX, deltaY, ctrlKey }: WheelEvent) {
  const places = around(target as Element)
  if (deltaX || ctrlKey || places.some(scrollsDown)) return
  // A bar of tabs: most wheels turn in one direction.
  const strip = places.find(scrollsSideways)
  if (strip) strip.scrollBy({ left: deltaY })
  else findContent()?.scrollBy({ top: deltaY })
}
window.addEventListener('wheel', scrollByWheel, { passive: true })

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

/** A field needs all but two. The space key presses a button, but for the tab that is on show: it was just chosen. */
function isMeantFor(control: Element, key: string) {
  if (key === ' ') return !control.matches('body, [aria-selected=true], [aria-current]')
  return control.matches('input, textarea') && !key.startsWith('Page')
}

function scrollByKey(event: KeyboardEvent) {
  const { key, shiftKey, altKey, ctrlKey, metaKey } = event
  const target = event.target as Element
  if (!KEYS[key] || altKey || ctrlKey || metaKey || isMeantFor(target, key)) return
  const content = around(target).some(scrollsDown) ? undefined : findContent()
  if (!content) return
  event.preventDefault()
  const direction = key === ' ' && shiftKey ? -1 : 1
  content.scrollBy({ top: direction * KEYS[key] * content.clientHeight, behavior: 'smooth' })
}
// Text fields let no key through.
window.addEventListener('keydown', scrollByKey, true)
