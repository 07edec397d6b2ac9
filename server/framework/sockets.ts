import type { IncomingMessage } from 'node:http'
import type { Duplex } from 'node:stream'
import { WebSocketServer, type WebSocket } from 'ws'

/** The open WebSockets of one server. A socket hears nothing until a frame of type 1 has brought a login token. */
export class Sockets {
  private readonly server = new WebSocketServer({ noServer: true, maxPayload: 8192 })
  private readonly owners = new WeakMap<WebSocket, string | undefined>()

  constructor(private readonly userIdOf: (token: string) => string | undefined) {}

  add(request: IncomingMessage, stream: Duplex) {
    this.server.handleUpgrade(request, stream, Buffer.alloc(0), (socket) => {
      socket.on('error', () => socket.terminate())
      socket.on('message', (text) => {
        try {
          const { type, data } = JSON.parse(String(text))
          if (type === 1) this.owners.set(socket, this.userIdOf(String(data)))
        } catch {
          socket.close(1003)
        }
      })
    })
  }

  tell(userId: string, frame: object) {
    for (const socket of this.server.clients)
      if (this.owners.get(socket) === userId) socket.send(JSON.stringify(frame))
  }

  /** Cuts every connection; new ones are still taken. */
  drop() {
    for (const socket of this.server.clients) socket.terminate()
  }
}
