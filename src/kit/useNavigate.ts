import { useNavigation, useRoute } from '@react-navigation/native'
import { recordIds, type ViewRoutes } from './routes'

type Routes = ReactNavigation.RootParamList

type Navigate = <Name extends keyof Routes>(
  ...route: undefined extends Routes[Name] ? [name: Name, params?: Routes[Name]] : [name: Name, params: Routes[Name]]
) => void

/**
 * Opens a route. One that lies below returns: a second copy would bring a second timer, and a longer way back. The views
 * of two records are two routes: the way back leads through both.
 */
export function useNavigate(): Navigate {
  const { navigate } = useNavigation() as { navigate: (name: string, params?: object, options?: object) => void }
  return ((name: string, params?: object) => navigate(name, params, { pop: true })) as Navigate
}

/** The id of the record that the view shows, and a function that puts another record in its place. */
export function useRecordId<View extends keyof ViewRoutes>(view: View) {
  type Id = ViewRoutes[View][(typeof recordIds)[View] & keyof ViewRoutes[View]]
  const params = useRoute().params as Record<string, Id>
  const { setParams } = useNavigation() as { setParams: (params: object) => void }
  const name = recordIds[view]
  return [params[name]!, (id: Id) => setParams({ [name]: id })] as const
}
