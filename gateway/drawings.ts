import { readFileSync } from 'node:fs';

/* Pictures and sound for the sample data, made when they are asked for. */

const escape = (text: string) => text.replace(/[&<>"]/g, (sign) => `&#${sign.charCodeAt(0)};`);

function ionicon(name: string, size: number, x: number, y: number): string | undefined {
  if (!/^[a-z-]+$/.test(name)) return undefined;
  try {
    return readFileSync(new URL(`../node_modules/ionicons/dist/svg/${name}.svg`, import.meta.url), 'utf8').replace(
      '<svg ',
      `<svg x="${x}" y="${y}" width="${size}" height="${size}" fill="#fff" color="#fff" `,
    );
  } catch {
    return undefined;
  }
}

export function drawIcon(name: string, colour: string): string | undefined {
  const shape = ionicon(name, 40, 20, 20);
  return (
    shape &&
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 80 80"><rect width="80" height="80" rx="20" fill="#${escape(colour)}"/>${shape}</svg>`
  );
}

/** The same text always gets the same colour. */
const hue = (text: string) => [...text].reduce((sum, sign) => (sum * 31 + sign.charCodeAt(0)) % 360, 7);

const svg = (width: number, height: number, text: string, size: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}
<text x="50%" y="50%" dy=".35em" text-anchor="middle" font-family="sans-serif" font-size="${size}" fill="#fff">${escape(text)}</text></svg>`;

export const drawPhoto = (caption: string) =>
  svg(
    750,
    360,
    caption,
    Math.min(56, 660 / caption.length),
    `<rect width="750" height="360" fill="hsl(${hue(caption)} 45% 36%)"/>
<path d="M0 360V250l140-90 130 80 150-140 330 190v70z" fill="hsl(${hue(caption)} 45% 29%)"/>`,
  );

export const drawPortrait = (name: string) =>
  svg(120, 120, name.slice(-2), 40, `<rect width="120" height="120" fill="hsl(${hue(name)} 42% 42%)"/>`);

/** Somebody's card or licence, which nobody could take for a real one. */
export const drawDocument = (title: string, name: string) =>
  svg(
    640,
    400,
    '样本',
    150,
    `<rect width="640" height="400" rx="24" fill="hsl(${hue(title)} 28% 72%)"/>
<rect x="450" y="110" width="140" height="180" rx="8" fill="hsl(${hue(name)} 30% 55%)"/>
<g font-family="sans-serif" fill="#222"><text x="40" y="70" font-size="36">${escape(title)}</text>
<text x="40" y="110" font-size="26">姓名 ${escape(name)}</text><text x="40" y="360" font-size="30">编号 000000（样本，无效）</text></g>`,
  );

/** Two seconds of a soft tone, in place of somebody's voice. */
export function voice(): Uint8Array {
  const rate = 8000;
  const sound = Buffer.alloc(44 + rate * 2, 128);
  sound.write('RIFF', 0);
  sound.writeUInt32LE(sound.length - 8, 4);
  sound.write('WAVEfmt ', 8);
  sound.writeUInt32LE(16, 16);
  sound.writeUInt16LE(1, 20);
  sound.writeUInt16LE(1, 22);
  sound.writeUInt32LE(rate, 24);
  sound.writeUInt32LE(rate, 28);
  sound.writeUInt16LE(1, 32);
  sound.writeUInt16LE(8, 34);
  sound.write('data', 36);
  sound.writeUInt32LE(rate * 2, 40);
  for (let i = 44; i < sound.length; i++) sound[i] = 128 + Math.round(24 * Math.sin((i * 440 * 2 * Math.PI) / rate));
  return sound;
}
