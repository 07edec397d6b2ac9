import { awaited } from '@/runtime/asker'

export const wait = (milliseconds: number) =>
  awaited(new Promise<void>((resolve) => setTimeout(resolve, milliseconds)))
