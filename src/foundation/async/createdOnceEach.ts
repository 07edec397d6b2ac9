import type { Reply } from '../request'
import { createdOnce } from './createdOnce'

/**
 * `createdOnce` for a page on which many things are created: a lost answer says nothing about the next one. Two bodies
 * with the same `name` are tries of the same thing.
 */
export function createdOnceEach<Body, Made>(
  send: (body: Body) => Promise<Reply<Made>>,
  name: (body: Body) => string,
) {
  const create = () => createdOnce(send, undefined, { repeatable: true })
  const each = new Map<string, ReturnType<typeof create>>()
  return (body: Body) => {
    const one = each.get(name(body)) ?? create()
    each.set(name(body), one)
    return one(body)
  }
}
