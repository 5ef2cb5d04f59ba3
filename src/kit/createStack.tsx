import type { ParamListBase } from '@react-navigation/native'
import { createNativeStackNavigator, type NativeStackNavigationOptions } from '@react-navigation/native-stack'
import type { ComponentType } from 'react'
import { ShownScreen } from './frames/ShownScreen'

/** A screen where something is typed. */
interface Form {
  component: ComponentType
  options: NativeStackNavigationOptions
}

/** On iOS a swipe would close it too, with all that was typed. */
export const closedByButtons = (component: ComponentType): Form => ({ component, options: { gestureEnabled: false } })

/** It slides up. It isn't a native modal: dialogs and sheets would lie below one. */
export const form = (component: ComponentType): Form => ({
  component,
  options: { ...closedByButtons(component).options, animation: 'slide_from_bottom' },
})

/** The screens of a subject, for each navigator that has some of its routes. */
export type ScreensOf<Routes> = { [Place in keyof Routes]: Record<keyof Routes[Place], ComponentType | Form> }

/** A navigator with a screen for each of its routes. */
export function createStack<Routes extends object>(
  initialRouteName: keyof Routes & string,
  screens: Record<keyof Routes, ComponentType | Form>,
): ComponentType {
  const Stack = createNativeStackNavigator<ParamListBase>()
  const routes = Object.entries<ComponentType | Form>(screens).map(([name, screen]) => {
    const isForm = 'component' in screen
    return (
      <Stack.Screen
        key={name}
        name={name}
        {...(isForm ? screen : { component: screen })}
        layout={({ children }) => <ShownScreen isForm={isForm}>{children}</ShownScreen>}
      />
    )
  })
  return function Navigator() {
    return (
      <Stack.Navigator
        initialRouteName={initialRouteName}
        screenOptions={{ headerShown: false, animation: 'slide_from_right' }}
      >
        {routes}
      </Stack.Navigator>
    )
  }
}
