import type { ExpoConfig } from 'expo/config'
import { withAppDelegate, withMainActivity, type ConfigPlugin } from 'expo/config-plugins'
import { version } from './package.json'
import settings from './src/platform/buildSettings.json'

const name = 'Marlowen'
const identifier = 'com.example.marlowen'

const usage = {
  camera: `${name} takes the photos that you add to scenes, characters and props, and reads barcodes.`,
  photos: `${name} adds photos of your library to scenes, characters and props.`,
  savePhotos: `${name} keeps a copy of the photos that you take in your library.`,
  faceId: `${name} can unlock with Face ID in place of your PIN.`,
}

/** The native projects start the root component by its name, which is "main" in the template. */
const withRootComponent: ConfigPlugin = (config) => {
  const rename = <File extends { modResults: { contents: string } }>(file: File) => {
    const { contents } = file.modResults
    file.modResults.contents = contents.replace(
      /(withModuleName: |getMainComponentName\(\): String = )"main"/,
      `$1"${name}"`,
    )
    if (!file.modResults.contents.includes(`"${name}"`)) throw new Error('The name of the root component has moved')
    return file
  }
  return withMainActivity(withAppDelegate(config, rename), rename)
}

/** Photos come back from the server. In the backups of iOS they would take the user's space. */
const withoutPhotosInBackups: ConfigPlugin = (config) =>
  withAppDelegate(config, (file) => {
    const start = 'let delegate = ReactNativeDelegate()'
    if (!file.modResults.contents.includes(start)) throw new Error('The start of the application has moved')
    file.modResults.contents = file.modResults.contents.replace(
      start,
      `let documents = FileManager.default.urls(for: .documentDirectory, in: .userDomainMask)[0]
    var pictures = documents.appendingPathComponent("pictures", isDirectory: true)
    var values = URLResourceValues()
    values.isExcludedFromBackup = true
    try? FileManager.default.createDirectory(at: pictures, withIntermediateDirectories: true)
    try? pictures.setResourceValues(values)

    ${start}`,
    )
    return file
  })

const config: ExpoConfig = {
  name,
  slug: 'marlowen',
  version,
  scheme: 'marlowen',
  orientation: 'default',
  icon: './public/icon.png',
  platforms: ['ios', 'android', 'web'],
  experiments: { reactCompiler: true },
  ios: { bundleIdentifier: identifier, supportsTablet: true },
  android: {
    package: identifier,
    adaptiveIcon: { foregroundImage: './public/icon.png', backgroundColor: '#0a5299' },
  },
  plugins: [
    ['expo-camera', { cameraPermission: usage.camera, microphonePermission: false, recordAudioAndroid: false }],
    [
      'expo-media-library',
      { photosPermission: usage.photos, savePhotosPermission: usage.savePhotos, granularPermissions: ['photo'] },
    ],
    ['expo-local-authentication', { faceIDPermission: usage.faceId }],
    ['expo-secure-store', { faceIDPermission: usage.faceId }],
    'expo-localization',
    'expo-screen-orientation',
  ],
  extra: Object.fromEntries(Object.entries(settings).map(([key, value]) => [key, process.env[key] ?? value])),
}

export default withoutPhotosInBackups(withRootComponent(config))
