/** A PDF file of one page with lines of Chinese text, set in the font that every viewer brings for it. */
export function document(lines: string[]) {
  // The encoding named in the font object reads two bytes for each sign, high byte first, while
  // Node writes the low one first; hence the swap. 中 becomes <4e2d>.
  const words = (text: string) => `<${Buffer.from(text, 'utf16le').swap16().toString('hex')}>`
  // An empty line matches `^$` and still moves down one row. Full rows of 32 signs are 32 * 14 =
  // 448 wide.
  const content = `BT /F 14 Tf 64 770 Td 26 TL ${lines
    .flatMap((line) => line.match(/.{1,32}|^$/gu) ?? [])
    .map((line) => `${words(line)} Tj T*`)
    .join(' ')} ET`
  const font = '/Type /Font /BaseFont /STSong-Light'
  // The position in this list is the object's number, so references such as `5 0 R` depend on the
  // order.
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F 5 0 R >> >> >>',
    `<< /Length ${content.length} >>\nstream\n${content}\nendstream`,
    `<< ${font} /Subtype /Type0 /Encoding /UniGB-UCS2-H /DescendantFonts [6 0 R] >>`,
    `<< ${font} /Subtype /CIDFontType0 /CIDSystemInfo << /Registry (Adobe) /Ordering (GB1) /Supplement 2 >> /FontDescriptor 7 0 R >>`,
    '<< /Type /FontDescriptor /FontName /STSong-Light /Flags 6 /FontBBox [-25 -254 1000 880] /ItalicAngle 0 /Ascent 880 /Descent -120 /CapHeight 880 /StemV 93 >>',
  ]
  let file = '%PDF-1.4\n'
  const places = objects.map((object, place) => {
    // Offsets count bytes; string length serves because the objects are pure ASCII.
    const start = file.length
    file += `${place + 1} 0 obj\n${object}\nendobj\n`
    return `${String(start).padStart(10, '0')} 00000 n \n`
  })
  const table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}`
  return Buffer.from(
    `${file}${table}trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${file.length}\n%%EOF\n`,
  )
}
