import type { TokenCache } from './cameraCloud'

declare module '@/phone/storage' {
  interface Stored {
    /** The camera cloud's access token. */
    ezviz_token: TokenCache
  }
}
