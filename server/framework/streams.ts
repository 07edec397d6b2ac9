import type { IncomingMessage, ServerResponse } from 'node:http'

/** Open event streams of one server; what is told reaches every desk that listens. */
export class Streams {
  private readonly open = new Set<ServerResponse>()
  private readonly told: { id: number; text: string }[] = []

  /** A desk that comes back after a break gets what it has missed. */
  add(request: IncomingMessage, response: ServerResponse) {
    const heard = Number(request.headers['last-event-id']) || Date.now()
    response.writeHead(200, { 'content-type': 'text/event-stream', 'cache-control': 'no-store' })
    response.write(`retry: 500\nid: ${heard}\n\n`)
    for (const { id, text } of this.told) if (id > heard) response.write(text)
    this.open.add(response)
    response.on('close', () => this.open.delete(response))
  }

  tell(event: { kind: string; [detail: string]: unknown }) {
    const id = Math.max(Date.now(), (this.told.at(-1)?.id ?? 0) + 1)
    const text = `id: ${id}\ndata: ${JSON.stringify(event)}\n\n`
    this.told.push({ id, text })
    for (const response of this.open) response.write(text)
  }

  close() {
    for (const response of this.open) response.end()
  }
}
