import type { Plugin } from 'postcss'
import { rpx } from './tokens.ts'

/**
 * Fits the control kit into the app: its sizes, drawn for a width of 375 px, follow the app's column, and its
 * rules stand in a layer of their own, so that a utility class on a control always wins. Its icon font, which
 * names an outside host, is dropped: see kitIcons.ts.
 */
export function vantStyles(): Plugin {
  const px = /(?<![\w-])(-?\d*\.?\d+)px\b/g
  const isVant = (file?: string) => /node_modules\/vant\//.test(file ?? '')
  return {
    postcssPlugin: 'vant-styles',
    Declaration(declaration, { result }) {
      if (!isVant(result.opts.from)) return
      if (!declaration.value.includes('px') || declaration.value.includes('url(')) return
      declaration.value = declaration.value.replace(px, (whole, size) =>
        Math.abs(Number(size)) <= 1 ? whole : rpx(Number(size) * 2),
      )
    },
    OnceExit(root, { AtRule, result }) {
      if (!isVant(result.opts.from)) return
      root.walkAtRules('font-face', (font) => void font.remove())
      root.walkRules(/^\.van-icon-[\w-]+:before$/, (icon) => void icon.remove())
      const layer = new AtRule({ name: 'layer', params: 'vant', nodes: [] })
      layer.append(root.nodes)
      root.append(layer)
    },
  }
}
