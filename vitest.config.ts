import { defineConfig } from 'vitest/config'

export default defineConfig({
  // Platform modules have a variant for Node.
  resolve: { extensions: ['.node.ts', '.ts', '.tsx', '.js', '.mjs', '.json'] },
  test: { include: ['{src,server,tests}/**/*.test.ts'] },
})
