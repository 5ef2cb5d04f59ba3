const { getConfig } = require('expo/config')
const { getDefaultConfig } = require('expo/metro-config')

module.exports = async () => {
  const { buildDatabase } = await import('./scripts/build.mjs')
  await buildDatabase()

  const config = getDefaultConfig(__dirname)
  config.resolver.assetExts.push('wasm')
  // The page has the settings compiled in: a cached piece with former ones must not be taken.
  config.cacheVersion = JSON.stringify(getConfig(__dirname).exp.extra)
  // Phones can't compile the part of the query library that looks for migrations in a folder.
  const leftOut = ['/file-migration-provider.js']
  // Only test builds hold the test hooks.
  if (!process.env.TEST_HOOKS) leftOut.push('/testHooks')
  config.resolver.resolveRequest = (context, name, platform) =>
    leftOut.some((end) => name.endsWith(end)) ? { type: 'empty' } : context.resolveRequest(context, name, platform)
  return config
}
