import { useNavigation } from '@react-navigation/native'

type Routes = ReactNavigation.RootParamList

type Navigate = <Name extends keyof Routes>(
  ...route: undefined extends Routes[Name] ? [name: Name, params?: Routes[Name]] : [name: Name, params: Routes[Name]]
) => void

/** Opens a route. One that lies below returns: a second copy would bring a second timer, and a longer way back. */
export function useNavigate(): Navigate {
  const { navigate } = useNavigation() as { navigate: (name: string, params?: object, options?: object) => void }
  return ((name: string, params?: object) => navigate(name, params, { pop: true })) as Navigate
}
