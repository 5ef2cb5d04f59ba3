import type { ParamListBase } from '@react-navigation/native'
import { createNativeStackNavigator, type NativeStackNavigationOptions } from '@react-navigation/native-stack'
import type { ComponentType } from 'react'
import { ReturningFocus } from './frames/ReturningFocus'
import { recordIds } from './routes'

interface Screen {
  component: ComponentType
  options: NativeStackNavigationOptions
}

/** A form slides up. It isn't a native modal: on iOS no dialog could open above one. */
export const form = (component: ComponentType): Screen => ({
  component,
  options: { animation: 'slide_from_bottom', gestureDirection: 'vertical' },
})

/** The same record returns to its view, another one opens above. Other routes have none. */
function recordOf(route: string, params: object | undefined): string | undefined {
  const idName: string | undefined = recordIds[route as keyof typeof recordIds]
  return idName && String((params as Record<string, unknown>)[idName])
}

/** A navigator with a screen for each of its routes. */
export function createStack<Routes extends object>(
  initialRouteName: keyof Routes & string,
  screens: Record<keyof Routes, ComponentType | Screen>,
): ComponentType {
  const Stack = createNativeStackNavigator<ParamListBase>()
  const routes = Object.entries<ComponentType | Screen>(screens).map(([name, screen]) => (
    <Stack.Screen
      key={name}
      name={name}
      getId={({ params }) => recordOf(name, params)}
      {...('component' in screen ? screen : { component: screen })}
    />
  ))
  return function Navigator() {
    return (
      <Stack.Navigator
        initialRouteName={initialRouteName}
        screenOptions={{ headerShown: false, animation: 'slide_from_right' }}
        screenLayout={({ children }) => <ReturningFocus>{children}</ReturningFocus>}
      >
        {routes}
      </Stack.Navigator>
    )
  }
}
