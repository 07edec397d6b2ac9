import { readFileSync } from 'node:fs'
import { bytes, get } from '../framework/routes'

/** The terms, the privacy policy and the way to the official account, as the web host publishes them. */
const documents = {
  '/clause/clause.html': 'text/html',
  '/policy/policy.html': 'text/html',
  '/clause/account.html': 'text/html',
  '/clause/membership.html': 'text/html',
  '/shareAgreement/shareAgreement.html': 'text/html',
  '/clause/document.css': 'text/css',
}

for (const [path, type] of Object.entries(documents)) {
  const file = new URL(`./documents/${path.split('/').pop()}`, import.meta.url)
  get(path, () => bytes(readFileSync(file), `${type}; charset=utf-8`))
}
