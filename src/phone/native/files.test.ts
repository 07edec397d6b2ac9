import { expect, test, vi } from 'vitest'
import { download } from './files'

/** What the server has sent, as the plugin leaves it on the phone. */
const written = vi.hoisted(() => ({ content: '', deleted: [] as string[] }))
vi.mock('@capacitor/core', () => ({
  Capacitor: { convertFileSrc: (uri: string) => `/_capacitor_file_${uri}` },
}))
vi.mock('@capacitor/file-transfer', () => ({ FileTransfer: { downloadFile: vi.fn() } }))
vi.mock('@capacitor/file-viewer', () => ({}))
vi.mock('@capacitor/filesystem', () => ({
  Directory: { Cache: 'cache', External: 'documents' },
  Filesystem: {
    getUri: async ({ directory, path }: Record<string, string>) => ({ uri: `/${directory}/${path}` }),
    stat: async () => ({ size: written.content.length }),
    deleteFile: async ({ path }: { path: string }) => written.deleted.push(path),
  },
}))

test('a refusal or nothing is not kept on the phone as the file', async () => {
  vi.stubGlobal('fetch', async () => new Response(written.content))
  const report = { url: '/report', name: '报告.xlsx' }
  written.content = '{"resultCode":"999999","resultDes":"没有权限","data":null}'
  expect(await download(report)).toEqual({ status: 200, refusal: { resultDes: '没有权限' } })
  written.content = ''
  expect(await download(report)).toEqual({ status: 200, refusal: {} })
  expect(written.deleted).toEqual(['报告.xlsx', '报告.xlsx'])

  written.content = 'PK…'
  expect((await download(report)).path).toBe('/_capacitor_file_/documents/报告.xlsx')
  expect(written.deleted).toHaveLength(2)
  // Nobody would ever remove a film that was watched once.
  expect((await download({ ...report, passing: true })).path).toBe('/_capacitor_file_/cache/报告.xlsx')
})
