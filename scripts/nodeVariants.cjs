// Makes tsx prefer x.node.ts to x.ts, as the unit tests do.
const Module = require('node:module')

const resolve = Module._resolveFilename
Module._resolveFilename = function (name, ...rest) {
  if (name.startsWith('.')) {
    try {
      return resolve.call(this, `${name}.node.ts`, ...rest)
    } catch {
      // There is no variant for Node.
    }
  }
  return resolve.call(this, name, ...rest)
}
