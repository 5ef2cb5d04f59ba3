import 'expo'
import './src/platform/storage/sqlite'
import { AppRegistry } from 'react-native'
import { App } from './src/app/App'
import './src/app/testHooks'

// The native projects start the component by this name: see `withRootComponent` in app.config.ts.
AppRegistry.registerComponent('Marlowen', () => App)

if (typeof document !== 'undefined') {
  AppRegistry.runApplication('Marlowen', { rootTag: document.getElementById('root') })
  if (!__DEV__) void navigator.serviceWorker?.register('/serviceWorker.js')
}
