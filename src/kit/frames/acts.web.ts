let count = 0

export const countActs = () => count

export const markAct = () => void count++

/** A key that the user holds counts once: it may be the Enter key that has pressed Back. */
const markEvent = (event: Event) => void ((event as KeyboardEvent).repeat || markAct())
for (const type of ['pointerdown', 'wheel', 'keydown']) {
  window.addEventListener(type, markEvent, { capture: true, passive: true })
}
