import type { ParamListBase } from '@react-navigation/native'
import { createNativeStackNavigator, type NativeStackNavigationOptions } from '@react-navigation/native-stack'
import type { ComponentType } from 'react'
import { ReturningFocus } from './frames/ReturningFocus'

interface Screen {
  component: ComponentType
  options: NativeStackNavigationOptions
}

/** On iOS a swipe would close it too, with all that was typed. */
export const closedByButtons = (component: ComponentType): Screen => ({ component, options: { gestureEnabled: false } })

/** A form slides up. It isn't a native modal: dialogs and sheets would lie below one. */
export const form = (component: ComponentType): Screen => ({
  component,
  options: { ...closedByButtons(component).options, animation: 'slide_from_bottom' },
})

/** The screens of a subject, for each navigator that has some of its routes. */
export type ScreensOf<Routes> = { [Place in keyof Routes]: Record<keyof Routes[Place], ComponentType | Screen> }

/** A navigator with a screen for each of its routes. */
export function createStack<Routes extends object>(
  initialRouteName: keyof Routes & string,
  screens: Record<keyof Routes, ComponentType | Screen>,
): ComponentType {
  const Stack = createNativeStackNavigator<ParamListBase>()
  const routes = Object.entries<ComponentType | Screen>(screens).map(([name, screen]) => (
    <Stack.Screen key={name} name={name} {...('component' in screen ? screen : { component: screen })} />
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
