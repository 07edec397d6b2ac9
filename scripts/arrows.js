import { dirname, relative, resolve, sep } from 'node:path'
import { base, features } from './layers.js'

/** @typedef {Record<string, string[]>} Table */

/** The one file that reaches up: the shell places what features contribute to it. */
const tabContents = 'shell/tabs/tabContents.ts'
/** The gallery shows pieces of every layer and is no part of the built app. */
const gallery = 'shell/dev/'

/**
 * Throws when the table names an unknown feature or leads in a circle.
 * @param {Table} table
 */
export function checkTable(table) {
  const sound = new Set()
  /** @param {string} feature @param {string[]} way */
  function follow(feature, way) {
    if (sound.has(feature)) return
    if (way.includes(feature)) {
      const circle = [...way.slice(way.indexOf(feature)), feature].join(' → ')
      throw new Error(`scripts/layers.js has a circle: ${circle}`)
    }
    if (!table[feature])
      throw new Error(`scripts/layers.js: ${way.at(-1)} uses ${feature}, which is no feature`)
    for (const used of table[feature]) follow(used, [...way, feature])
    sound.add(feature)
  }
  for (const feature of Object.keys(table)) follow(feature, [])
}

/**
 * Why a file may not import another one, or nothing when it may. Both paths start in src/.
 * @param {string} file
 * @param {string} target
 * @param {boolean} typeOnly types may point any way: a record's type stands with the feature that owns it
 * @param {Table} table
 */
export function objection(file, target, typeOnly, table = features) {
  const [from] = file.split('/')
  const [to, inside] = target.split('/')
  if (to === '..')
    return inside === 'server' && !typeOnly && !file.endsWith('.test.ts')
      ? 'The local server is no part of the app.'
      : undefined
  if (from === file || from === to || file === tabContents || file.startsWith(gallery)) return
  const unknown = [from, to].find((folder) => !base.includes(folder) && !table[folder])
  if (unknown) return `${unknown}/ is not in scripts/layers.js.`

  if (table[to] && inside !== 'shared') return `Of ${to}/ only ${to}/shared/ may be imported.`
  if (typeOnly) return
  if (base.includes(from)) {
    const pointsUp = table[to] || base.indexOf(to) > base.indexOf(from)
    return pointsUp ? `${from}/ stands beneath ${to}/ and may not import from it.` : undefined
  }
  if (table[to] && !table[from].includes(to))
    return `scripts/layers.js doesn't let ${from}/ use ${to}/shared/.`
}

/**
 * The rule that keeps imports pointing one way.
 * @param {string} source the folder src/
 * @returns {import('eslint').Rule.RuleModule}
 */
export function arrows(source) {
  checkTable(features)
  const inSource = (/** @type {string} */ file) => relative(source, file).replaceAll(sep, '/')

  /** @param {string} name @param {string} importer */
  function fileOf(name, importer) {
    if (name.startsWith('@/')) return resolve(source, name.slice(2))
    if (name.startsWith('~server/')) return resolve(source, '../server', name.slice(8))
    if (name.startsWith('.')) return resolve(dirname(importer), name)
  }

  return {
    meta: { type: 'problem', schema: [{ type: 'object' }] },
    create(context) {
      /** @param {any} node @param {unknown} name */
      function checkName(node, name) {
        const target = typeof name === 'string' && fileOf(name, context.filename)
        const message = target && objection(inSource(context.filename), inSource(target), isTypeOnly(node))
        if (message) context.report({ node, message })
      }
      const check = (/** @type {any} */ node) => checkName(node, node.source?.value)
      return {
        ImportDeclaration: check,
        ImportExpression: check,
        ExportNamedDeclaration: check,
        ExportAllDeclaration: check,
        TSImportType: check,
        'CallExpression[callee.object.type="MetaProperty"][callee.property.name="glob"] Literal': (
          /** @type {any} */ node,
        ) => checkName(node, node.value),
      }
    },
  }
}

/** @param {any} node */
const isTypeOnly = (node) =>
  node.type === 'TSImportType' ||
  node.importKind === 'type' ||
  node.exportKind === 'type' ||
  (node.specifiers?.length > 0 &&
    node.specifiers.every((/** @type {any} */ one) => one.importKind === 'type' || one.exportKind === 'type'))
