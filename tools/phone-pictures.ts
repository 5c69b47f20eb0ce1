// Draws the icons and splash pictures of the phone package from `icon.svg`.
import { globSync, readFileSync, writeFileSync } from 'node:fs';
import { basename } from 'node:path';
import { crc32, deflateSync } from 'node:zlib';
import { Resvg, initWasm } from '@resvg/resvg-wasm';

/** The part of the drawing for each picture: [from, to] on both axes. The keys are the beginnings of file names. */
const SECTIONS = {
  // Android shows only the middle of this picture.
  ic_launcher_foreground: [0, 108],
  ic_launcher: [18, 90],
  AppIcon: [18, 90],
  splash: [-66, 174],
};

/** Replaces Capacitor's pictures in a folder with the app's own, in the same sizes. */
export async function drawPictures(folder: string): Promise<void> {
  await initWasm(readFileSync(new URL(import.meta.resolve('@resvg/resvg-wasm/index_bg.wasm'))));
  const drawing = readFileSync(new URL('icon.svg', import.meta.url), 'utf8');
  for (const path of globSync(`${folder}/*/*.png`)) {
    const [, section] = Object.entries(SECTIONS).find(([name]) => basename(path).startsWith(name)) ?? [];
    if (!section) continue;
    const [from, to] = section as [number, number];
    const replaced = readFileSync(path);
    const size = `width="${replaced.readUInt32BE(16)}" height="${replaced.readUInt32BE(20)}"`;
    const view = `viewBox="${from} ${from} ${to - from} ${to - from}"`;
    const picture = new Resvg(drawing.replace(/viewBox=".*?"/, `${size} ${view}`), { background: 'white' }).render();
    writeFileSync(path, toPng(picture));
  }
}

/** Encodes a picture without an alpha channel, because Apple refuses icons that have one. */
function toPng({ width, height, pixels }: { width: number; height: number; pixels: Uint8Array }): Buffer {
  const rows = Buffer.alloc(height * (1 + width * 3));
  for (let from = 0, to = 0; from < pixels.length; from += 4) {
    // Each row starts with a 0, which means no filter.
    if (from % (width * 4) === 0) to++;
    for (let channel = 0; channel < 3; channel++) rows[to++] = pixels[from + channel]!;
  }
  // 8 bits per channel, RGB, and three defaults.
  const format = [8, 2, 0, 0, 0];
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', Buffer.concat([uint32(width), uint32(height), Buffer.from(format)])),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.of()),
  ]);
}

function chunk(name: string, content: Buffer): Buffer {
  const named = Buffer.concat([Buffer.from(name), content]);
  return Buffer.concat([uint32(content.length), named, uint32(crc32(named))]);
}

function uint32(value: number): Buffer {
  const bytes = Buffer.alloc(4);
  bytes.writeUInt32BE(value);
  return bytes;
}
