import type { ServerResponse } from 'node:http'

/** Open event streams of one server; what is told reaches every desk that listens. */
export class Streams {
  private readonly open = new Set<ServerResponse>()

  add(response: ServerResponse) {
    response.writeHead(200, { 'content-type': 'text/event-stream', 'cache-control': 'no-store' })
    response.write('retry: 1000\n\n')
    this.open.add(response)
    response.on('close', () => this.open.delete(response))
  }

  tell(event: { kind: string; [detail: string]: unknown }) {
    for (const response of this.open) response.write(`data: ${JSON.stringify(event)}\n\n`)
  }

  close() {
    for (const response of this.open) response.end()
  }
}
