/**
 * Names come from the server, and all lie in one folder. One that leads elsewhere, or to what else the folder holds, must
 * not touch any file. Half of a surrogate pair fits into no address: whole pairs, such as emoji, do.
 */
export const isPlainName = (name: string | null) =>
  /^(?!\.\.?$|new-\d+$|files-are-here$)[^/\\\0\ud800-\udfff]+$/iu.test(name ?? '')

/** The name of a picture, out of the path or name of one of its files. */
export const pictureNameOf = (path: string) =>
  path.replace(/^(.*\/)?((400|800)__)?/, '').replace(/-u\d+(\.[^.]*)$/, '$1')
