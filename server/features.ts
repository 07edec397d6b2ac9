import { readdirSync } from 'node:fs'

/** Folders that hold no handlers and no records. */
const libraries = ['framework', 'pictures']

/** Every source file in a folder of the server: a feature's file is loaded without being listed anywhere. */
const featureFiles = readdirSync(new URL('.', import.meta.url), { recursive: true, encoding: 'utf8' })
  .map((file) => file.replaceAll('\\', '/'))
  .filter((file) => /^\w+(\/\w+)+\.ts$/.test(file) && !libraries.includes(file.split('/')[0]!))
  .sort()

for (const file of featureFiles) {
  // Through a variable: Vite would expand a template in the call into a fixed list of files.
  const path = `./${file}`
  await import(/* @vite-ignore */ path).catch((cause: unknown) => {
    throw new Error(`server/${file} can't be loaded: ${cause instanceof Error ? cause.message : cause}`, {
      cause,
    })
  })
}
