const { getConfig } = require('expo/config')
const { getDefaultConfig } = require('expo/metro-config')

/** Only test builds hold the test hooks. Kysely's reader of migration files has an `import` that Hermes refuses. */
const leftOut = process.env.TEST_HOOKS ? /\/file-migration-provider\.js$/ : /\/(testHooks|file-migration-provider\.js)$/

module.exports = async () => {
  const { buildDatabase } = await import('./scripts/build.mjs')
  await buildDatabase()

  const config = getDefaultConfig(__dirname)
  config.resolver.assetExts.push('wasm')
  config.resolver.resolveRequest = (context, name, platform) =>
    leftOut.test(name) ? { type: 'empty' } : context.resolveRequest(context, name, platform)
  // The build has the settings and the place of its files compiled in: a cached piece with others must not be taken.
  config.cacheVersion = JSON.stringify([__dirname, getConfig(__dirname).exp.extra])
  return config
}
