import {
  CommonActions,
  type NavigationProp,
  type NavigationState,
  type ParamListBase,
  StackActions,
  useNavigation,
  useRoute,
} from '@react-navigation/native'
import { recordIds, type ViewRoutes } from '.'

type Routes = ReactNavigation.RootParamList
type Navigation = NavigationProp<ParamListBase>

type Navigate = <Name extends keyof Routes>(
  ...route: undefined extends Routes[Name] ? [name: Name, params?: Routes[Name]] : [name: Name, params: Routes[Name]]
) => void

/**
 * Opens a route. The view of a record that lies below returns, unless a form is in between: that would go, with all that
 * was typed. Two records are two views, and the way back leads through both. A form always opens anew.
 */
export function useNavigate(): Navigate {
  const navigation = useNavigation<Navigation>()
  return ((name: string, params?: object) => {
    const owner = ownerOf(navigation, name)
    const state = owner.getState()
    if (state.type !== 'stack') return owner.dispatch(CommonActions.navigate(name, params))
    const place = placeBelow(state.routes, name, params)
    if (place >= 0) {
      const routes = [...state.routes.slice(0, place), { ...state.routes[place]!, params }]
      return owner.dispatch(CommonActions.reset({ ...state, routes, index: place }))
    }
    // A second press can reach the screen while the form opens above it.
    if (!params || navigation.isFocused()) owner.dispatch(StackActions.push(name, params))
  }) as Navigate
}

/** That of the innermost navigator with this route. */
function ownerOf(navigation: Navigation, name: string): Navigation {
  const parent = navigation.getParent()
  return !parent || navigation.getState().routeNames.includes(name) ? navigation : ownerOf(parent, name)
}

/** Where the route lies to which the user returns, or -1. */
function placeBelow(routes: NavigationState['routes'], name: string, params?: object): number {
  const idName: string | undefined = recordIds[name as keyof ViewRoutes]
  // Without parameters, and at the start of its navigator, a screen is always the same.
  if (!idName) return routes.findLastIndex((route, place) => route.name === name && (!params || place === 0))
  const idIn = (given?: object) => String((given as Record<string, unknown>)[idName])
  const place = routes.findLastIndex((route) => route.name === name && idIn(route.params) === idIn(params))
  return routes.slice(place + 1).every((route) => route.name in recordIds) ? place : -1
}

/** The id of the record that the view shows, and a function that puts another record in its place. */
export function useRecordId<View extends keyof ViewRoutes>(view: View) {
  type Id = ViewRoutes[View][(typeof recordIds)[View] & keyof ViewRoutes[View]]
  const params = useRoute().params as Record<string, Id>
  const { setParams } = useNavigation() as { setParams: (params: object) => void }
  const name = recordIds[view]
  return [params[name]!, (id: Id) => setParams({ [name]: id })] as const
}
