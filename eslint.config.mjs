import { createNodeResolver, importX } from 'eslint-plugin-import-x'
import reactHooks from 'eslint-plugin-react-hooks'
import { dirname, relative, resolve } from 'node:path'
import typescript from 'typescript-eslint'

/** A folder of src may import from those below it. Folders of one line don't know each other. */
const layers = [
  ['app'],
  ['signIn', 'shows', 'home', 'settings', 'pictures', 'scenes', 'characters', 'changes', 'inventory'],
  ['kit'],
  ['store'],
  ['sync'],
  ['repositories'],
  ['localDatabase'],
  ['migrations'],
  ['departments'],
  ['database'],
  ['text'],
  ['platform'],
]
const folderOf = (path) => relative(resolve('src'), path).split('/')[0]
const layerOf = (folder) => layers.findIndex((layer) => layer.includes(folder))

const importsPointDown = {
  create: (context) => ({
    'ImportDeclaration[importKind!="type"], ExportNamedDeclaration[source][exportKind!="type"], ExportAllDeclaration'(
      node,
    ) {
      const from = folderOf(context.filename)
      const to = folderOf(resolve(dirname(context.filename), node.source.value))
      if (!node.source.value.startsWith('.') || from === to) return
      if (layerOf(from) < layerOf(to) || layerOf(to) < 0) return
      context.report({ node, message: `${from}/ is below ${to}/ or beside it, and can only import its types` })
    },
  }),
}

const onlyInPlatform = 'Only platform/ knows the device: use or add a module there'

export default typescript.config(
  { ignores: ['dist', 'www', 'ios', 'android', 'test-results', '.expo'] },
  ...typescript.configs.recommended,
  importX.flatConfigs.typescript,
  {
    rules: {
      // The compiler finds them.
      '@typescript-eslint/no-unused-vars': 'off',
      // Some libraries are loaded only when a build needs them.
      '@typescript-eslint/no-require-imports': 'off',
      '@typescript-eslint/no-namespace': ['error', { allowDeclarations: true }],
      '@typescript-eslint/no-empty-object-type': ['error', { allowInterfaces: 'with-single-extends' }],
    },
  },
  {
    files: ['**/*.{ts,tsx}'],
    languageOptions: { parserOptions: { projectService: true, tsconfigRootDir: import.meta.dirname } },
    plugins: { 'import-x': importX },
    settings: { 'import-x/resolver-next': [createNodeResolver({ extensions: ['.ts', '.tsx'] })] },
    rules: {
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/no-misused-promises': ['error', { checksVoidReturn: false }],
      'import-x/no-cycle': ['error', { ignoreExternal: true }],
    },
  },
  { files: ['**/*.tsx'], ...reactHooks.configs.flat.recommended },
  {
    files: ['src/**/*.{ts,tsx}'],
    plugins: { local: { rules: { 'imports-point-down': importsPointDown } } },
    rules: { 'local/imports-point-down': 'error' },
  },
  {
    files: ['src/**/*.{ts,tsx}'],
    ignores: ['src/platform/**'],
    rules: {
      '@typescript-eslint/no-restricted-imports': [
        'error',
        {
          paths: [
            { name: 'react-native', importNames: ['NativeModules', 'Platform', 'Settings'], message: onlyInPlatform },
          ],
          patterns: [
            { regex: '^(expo|@expo|@sentry|@pendo|rn-pendo|@sqlite)', message: onlyInPlatform, allowTypeImports: true },
          ],
        },
      ],
    },
  },
)
