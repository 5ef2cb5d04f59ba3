import type { NavigationState, PartialState } from '@react-navigation/native'
import type * as phones from './backKey'

// The browser's Back takes the page's latest entry out of the history. The page keeps one there for each press that the user
// can make. It adds them while the user presses something: the browser passes over entries that came by themselves.

const presses: (() => void)[] = []

export const onBackKey: typeof phones.onBackKey = (press) => {
  presses.push(press)
  return () => void presses.splice(presses.lastIndexOf(press), 1)
}

/** Beyond those for the screens: a sheet or a question takes a press too. */
const SPARE = 2

export const followBackKey: typeof phones.followBackKey = (screens) => {
  let entries: number = history.state?.entries ?? 0
  history.replaceState({ entries }, '')

  function addEntries() {
    const wanted = countSteps(screens.getRootState()) + SPARE
    while (entries < wanted) history.pushState({ entries: ++entries }, '')
  }

  function goBack() {
    if (!screens.canGoBack()) return history.go(-entries - 1)
    screens.goBack()
  }

  window.addEventListener('click', addEntries, true)
  window.addEventListener('keydown', addEntries, true)
  window.addEventListener('popstate', ({ state }) => {
    // An address with another hash comes without a state.
    if (!state) return
    const isBack = state.entries < entries
    entries = state.entries
    if (!isBack) return
    if (document.querySelector('[aria-modal]')) closeDialog()
    else (presses.at(-1) ?? goBack)()
  })
}

/** How many screens lie below the one on show. From each tab the way leads to the first. */
function countSteps(screens?: NavigationState | PartialState<NavigationState>): number {
  if (!screens) return 0
  const { type, routes, index = 0 } = screens
  return (type === 'tab' ? Math.min(index, 1) : index) + countSteps(routes[index]!.state)
}

const closeDialog = () => document.dispatchEvent(new KeyboardEvent('keyup', { key: 'Escape' }))
