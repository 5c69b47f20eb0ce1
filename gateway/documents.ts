/*
 * Writes small Excel and PDF files byte by byte, without a document library. A workbook is a set
 * of XML parts that `zip` packs into an archive, and a PDF is a string of numbered objects
 * followed by a table of their positions. Both formats find their content through byte offsets, so
 * lengths have to be taken before the next piece is appended.
 */
import { crc32 } from 'node:zlib';

const XML = '<?xml version="1.0" encoding="UTF-8" standalone="yes"?>';
const OFFICE = 'http://schemas.openxmlformats.org';

/**
 * Turns the four signs into numeric references, such as & into &#38;. Apostrophes are left alone,
 * so attributes that hold escaped text need double quotes.
 */
export const escape = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

/** Creates an Excel file with one sheet. */
export function workbook(rows: readonly (readonly (string | number | null | undefined)[])[]): Buffer {
  // Each cell is an inline string, numbers included, so the workbook needs no part for shared
  // strings. Null and undefined become empty cells, which keeps later cells in their columns.
  const cells = rows.map(
    (row) =>
      `<row>${row.map((cell) => `<c t="inlineStr"><is><t>${escape(String(cell ?? ''))}</t></is></c>`).join('')}</row>`,
  );
  const main = 'application/vnd.openxmlformats-officedocument.spreadsheetml';
  // Each relationship file holds a single entry, so the id can always be "r1", which the workbook
  // part uses to refer to its sheet. Targets are relative to the folder of the part that owns
  // them.
  const relation = (type: string, target: string) =>
    `${XML}<Relationships xmlns="${OFFICE}/package/2006/relationships"><Relationship Id="r1" Type="${OFFICE}/officeDocument/2006/relationships/${type}" Target="${target}"/></Relationships>`;
  return zip({
    '[Content_Types].xml': `${XML}<Types xmlns="${OFFICE}/package/2006/content-types"><Default Extension="rels" ContentType="application/vnd.openxmlformats-package.relationships+xml"/><Override PartName="/xl/workbook.xml" ContentType="${main}.sheet.main+xml"/><Override PartName="/xl/sheet.xml" ContentType="${main}.worksheet+xml"/></Types>`,
    '_rels/.rels': relation('officeDocument', 'xl/workbook.xml'),
    'xl/_rels/workbook.xml.rels': relation('worksheet', 'sheet.xml'),
    'xl/workbook.xml': `${XML}<workbook xmlns="${OFFICE}/spreadsheetml/2006/main" xmlns:r="${OFFICE}/officeDocument/2006/relationships"><sheets><sheet name="Sheet1" sheetId="1" r:id="r1"/></sheets></workbook>`,
    'xl/sheet.xml': `${XML}<worksheet xmlns="${OFFICE}/spreadsheetml/2006/main"><sheetData>${cells.join('')}</sheetData></worksheet>`,
  });
}

/** Creates a PDF file with one line of text, in a Chinese font that PDF readers have built in. */
export function pdf(text: string): Buffer {
  // The font's encoding expects two bytes per character with the high byte first, hence the swap:
  // 中 becomes 4e2d. Hexadecimal also avoids escaping brackets in the text.
  const line = Buffer.from(text, 'utf16le').swap16().toString('hex');
  const drawing = `BT /F1 20 Tf 72 740 Td <${line}> Tj ET`;
  // An object's number is its position plus one, and references such as "4 0 R" depend on that
  // order.
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>',
    `<</Length ${drawing.length}>>stream\n${drawing}\nendstream`,
    '<</Type/Font/Subtype/Type0/BaseFont/STSong-Light/Encoding/UniGB-UCS2-H/DescendantFonts[6 0 R]>>',
    '<</Type/Font/Subtype/CIDFontType0/BaseFont/STSong-Light/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 2>>/FontDescriptor 7 0 R>>',
    '<</Type/FontDescriptor/FontName/STSong-Light/Flags 4/FontBBox[-25 -254 1000 880]/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 880/StemV 93>>',
  ];
  let file = '%PDF-1.4\n';
  const places = objects.map((object, index) => {
    // The position is read before the object is added. The file holds only ASCII, so its length in
    // characters equals its length in bytes; the first object starts at 9, right after the header
    // line.
    const place = file.length;
    file += `${index + 1} 0 obj${object}endobj\n`;
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  // Entries must be exactly 20 bytes long, which explains the space before each line break. The
  // count is one higher than the number of objects because of the free entry 0.
  const table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}`;
  // The table is appended directly after the objects, so the length of `file` is where it starts.
  const end = `trailer<</Size ${objects.length + 1}/Root 1 0 R>>\nstartxref\n${file.length}\n%%EOF\n`;
  return Buffer.from(file + table + end);
}

/** Creates a ZIP archive without compression. */
function zip(files: Record<string, string>): Buffer {
  const bodies: Buffer[] = [];
  const directory: Buffer[] = [];
  let offset = 0;
  for (const [name, text] of Object.entries(files)) {
    const data = Buffer.from(text);
    // in the header and the directory: version, flags, method, time, date, checksum, sizes, lengths
    const commonFields = Buffer.alloc(26);
    commonFields.writeUInt16LE(20, 0);
    // The date packs year, month and day into bits: 33 is 1 × 32 + 1, the first of January in
    // 1980, the earliest valid date. Zero would mean month 0 and day 0.
    commonFields.writeUInt16LE(33, 8);
    commonFields.writeUInt32LE(crc32(data), 10);
    // Both sizes are equal because the data is stored uncompressed, which the method field states
    // by staying 0.
    commonFields.writeUInt32LE(data.length, 14);
    commonFields.writeUInt32LE(data.length, 18);
    // Counts characters where the format wants bytes, so names have to be ASCII, as those of the
    // workbook parts are.
    commonFields.writeUInt16LE(name.length, 22);
    const directoryFields = Buffer.alloc(14);
    // Points to the file's own header, so `offset` may grow only after this entry has been
    // written.
    directoryFields.writeUInt32LE(offset, 10);
    const body = Buffer.concat([Buffer.from('PK\x03\x04'), commonFields, Buffer.from(name), data]);
    bodies.push(body);
    directory.push(
      Buffer.concat([Buffer.from('PK\x01\x02\x14\x00', 'latin1'), commonFields, directoryFields, Buffer.from(name)]),
    );
    offset += body.length;
  }
  const end = Buffer.alloc(22);
  end.write('PK\x05\x06');
  end.writeUInt16LE(directory.length, 8);
  end.writeUInt16LE(directory.length, 10);
  end.writeUInt32LE(Buffer.concat(directory).length, 12);
  // By now the offset is the sum of the bodies, which is where the directory begins.
  end.writeUInt32LE(offset, 16);
  return Buffer.concat([...bodies, ...directory, end]);
}
