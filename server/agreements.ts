import { readFileSync } from 'node:fs'
import { bytes, get } from './framework/routes'

/** The terms and the privacy policy, as the web host publishes them. */
const documents = {
  '/clause/clause.html': 'text/html',
  '/policy/policy.html': 'text/html',
  '/clause/document.css': 'text/css',
}

for (const [path, type] of Object.entries(documents)) {
  const file = new URL(`./pages/${path.split('/').pop()}`, import.meta.url)
  get(path, () => bytes(readFileSync(file), `${type}; charset=utf-8`))
}
