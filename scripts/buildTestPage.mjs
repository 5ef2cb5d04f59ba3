import { buildPage } from './build.mjs'

/** The page that browser tests open, as the code is now. */
export default function buildTestPage() {
  return buildPage('dist/test', { TEST_HOOKS: '1' })
}
