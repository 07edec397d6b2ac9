import { dirname, relative, resolve, sep } from 'node:path'

/** What stands on what: a folder of src/ may import from its own level and from the levels before it. */
const levels = [['theme'], ['runtime'], ['phone'], ['foundation', 'shell', 'sharecards', 'payment']]
const features = levels.length

const levelOf = (/** @type {string} */ folder) => {
  const level = levels.findIndex((names) => names.includes(folder))
  return level < 0 ? features : level
}

/**
 * The rule that keeps imports pointing one way. Types may come from anywhere: a record's type stands with the
 * feature that owns it.
 * @param {string} source the folder src/
 * @returns {import('eslint').Rule.RuleModule}
 */
export function arrows(source) {
  const folderOf = (/** @type {string} */ file) => {
    const path = relative(source, file).split(sep)
    if (path[0] === '..') return path[1] === 'server' ? 'server' : undefined
    return path.length > 1 ? path[0] : undefined
  }
  return {
    meta: { type: 'problem', schema: [] },
    create(context) {
      const from = folderOf(context.filename)
      // The shell places the contents of its five tabs.
      if (!from || context.filename === resolve(source, 'shell/tabs/tabContents.ts')) return {}

      /** @param {any} node */
      function check(node) {
        const target = node.source?.value
        if (typeof target !== 'string' || isTypeOnly(node)) return
        const to = folderOf(
          target.startsWith('@/')
            ? resolve(source, target.slice(2))
            : target.startsWith('~server/')
              ? resolve(source, '../server', target.slice(8))
              : target.startsWith('.')
                ? resolve(dirname(context.filename), target)
                : 'node_modules',
        )
        if (!to || to === from) return
        if (to === 'server') {
          if (!context.filename.endsWith('.test.ts'))
            context.report({ node, message: 'The local server is no part of the app.' })
        } else if (levelOf(to) > levelOf(from))
          context.report({ node, message: `${from}/ stands beneath ${to}/ and may not import from it.` })
      }
      return {
        ImportDeclaration: check,
        ImportExpression: check,
        ExportNamedDeclaration: check,
        ExportAllDeclaration: check,
      }
    },
  }
}

/** @param {any} node */
const isTypeOnly = (node) =>
  node.importKind === 'type' ||
  node.exportKind === 'type' ||
  (node.specifiers?.length > 0 &&
    node.specifiers.every((/** @type {any} */ one) => one.importKind === 'type' || one.exportKind === 'type'))
