import { _xiatou, _xiatou2 } from '@/foundation/status/reasonLists'
import { get } from '../framework/routes'

get('/sso/dict/get/item', ({ fields }) =>
  [..._xiatou2, ..._xiatou.flat()].filter(({ type }) => type === fields.type),
)
