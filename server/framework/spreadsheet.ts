import { crc32 } from 'node:zlib'
import { bytes } from './routes'

const schemas = 'http://schemas.openxmlformats.org'
const relations = `${schemas}/officeDocument/2006/relationships`
const kind = 'application/vnd.openxmlformats-officedocument.spreadsheetml'

const link = (type: string, target: string) =>
  `<Relationships xmlns="${schemas}/package/2006/relationships"><Relationship Id="r1" Type="${relations}/${type}" Target="${target}"/></Relationships>`

const cell = (value: string | number) =>
  `<c t="inlineStr"><is><t>${String(value).replace(/[&<>]/g, (sign) => `&#${sign.charCodeAt(0)};`)}</t></is></c>`

/** Answers with an Excel file of one sheet. */
export function spreadsheet(rows: (string | number)[][]) {
  const cells = rows.map((row) => `<row>${row.map(cell).join('')}</row>`).join('')
  const files = {
    '[Content_Types].xml': `<Types xmlns="${schemas}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/xl/workbook.xml" ContentType="${kind}.sheet.main+xml"/><Override PartName="/xl/sheet.xml" ContentType="${kind}.worksheet+xml"/></Types>`,
    '_rels/.rels': link('officeDocument', 'xl/workbook.xml'),
    'xl/_rels/workbook.xml.rels': link('worksheet', 'sheet.xml'),
    'xl/workbook.xml': `<workbook xmlns="${schemas}/spreadsheetml/2006/main" xmlns:r="${relations}"><sheets><sheet name="Sheet1" sheetId="1" r:id="r1"/></sheets></workbook>`,
    'xl/sheet.xml': `<worksheet xmlns="${schemas}/spreadsheetml/2006/main"><sheetData>${cells}</sheetData></worksheet>`,
  }
  return bytes(zip(files), `${kind}.sheet`)
}

/** Little-endian numbers of 32 bits; two fields of 16 bits are written as one. */
const words = (...values: number[]) => Buffer.from(Uint32Array.from(values).buffer)

/** A ZIP archive without compression. */
function zip(files: Record<string, string>) {
  let body = Buffer.alloc(0)
  let directory = Buffer.alloc(0)
  const version = Buffer.from([20, 0])
  for (const [path, text] of Object.entries(files)) {
    const [name, content] = [Buffer.from(path), Buffer.from(text)]
    const entry = words(0, 0x210000, crc32(content), content.length, content.length, name.length)
    const place = Buffer.concat([Buffer.alloc(10), words(body.length)])
    directory = Buffer.concat([directory, words(0x02014b50), version, version, entry, place, name])
    body = Buffer.concat([body, words(0x04034b50), version, entry, name, content])
  }
  const end = words(0x06054b50, 0, Object.keys(files).length * 0x10001, directory.length, body.length)
  return Buffer.concat([body, directory, end, Buffer.alloc(2)])
}
