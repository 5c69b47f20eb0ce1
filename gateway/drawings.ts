/*
 * Builds SVG pictures and WAV sounds as strings and bytes. Photos, portraits and documents share
 * one frame that centres a text over a background, and their colours come from a hash of the text,
 * so the same caption looks the same each time. Icons are read from the installed ionicons package
 * and give undefined if there is no such icon.
 */
import { readFileSync } from 'node:fs';
import { escape } from './documents.ts';

/* Pictures and sounds for the sample data, generated on request. */

function ionicon(name: string, size: number, x: number, y: number): string | undefined {
  // Lowercase letters and hyphens are the only signs accepted, so a name with a dot or slash
  // cannot lead out of the icon folder.
  if (!/^[a-z-]+$/.test(name)) return undefined;
  try {
    // Replaces only the first match, the root tag, so that the icon can be nested in another
    // picture at the given place and size.
    return readFileSync(new URL(`../node_modules/ionicons/dist/svg/${name}.svg`, import.meta.url), 'utf8').replace(
      '<svg ',
      `<svg x="${x}" y="${y}" width="${size}" height="${size}" fill="#fff" color="#fff" `,
    );
  } catch {
    // An icon that cannot be read is treated as absent, and `drawIcon` passes the undefined on.
    return undefined;
  }
}

export function drawIcon(name: string, colour: string): string | undefined {
  // A 40 unit shape at 20, 20 sits in the middle of the 80 unit tile.
  const shape = ionicon(name, 40, 20, 20);
  return (
    shape &&
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 80 80"><rect width="80" height="80" rx="20" fill="#${escape(colour)}"/>${shape}</svg>`
  );
}

/**
 * Gives an angle from 0 to 359 on the colour wheel.
 */
const hue = (text: string) => [...text].reduce((sum, sign) => (sum * 31 + sign.charCodeAt(0)) % 360, 7);

/**
 * The text comes after the content and is therefore drawn on top of it. Only the text is escaped
 * here, so callers must escape whatever they put into `content`.
 */
const svg = (width: number, height: number, text: string, size: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}
<text x="50%" y="50%" dy=".35em" text-anchor="middle" font-family="sans-serif" font-size="${size}" fill="#fff">${escape(text)}</text></svg>`;

/**
 * Long captions shrink to fit: 10 characters keep the maximum size of 56, while 20 get 660 / 20 =
 * 33.
 */
export const drawPhoto = (caption: string) =>
  svg(
    750,
    360,
    caption,
    Math.min(56, 660 / caption.length),
    `<rect width="750" height="360" fill="hsl(${hue(caption)} 45% 36%)"/>
<path d="M0 360V250l140-90 130 80 150-140 330 190v70z" fill="hsl(${hue(caption)} 45% 29%)"/>`,
  );

/** Draws a floor with six rooms, and a corridor with an exit at each end. */
export const drawPlan = (title: string) => {
  // Lays the rooms out in two rows of three. Index 4 gives x = 90 + 1 × 350 = 440 and y = 420, the
  // second room of the lower row.
  const room = (index: number) => {
    const x = 90 + (index % 3) * 350;
    const y = index < 3 ? 110 : 420;
    // Doors face the corridor between the rows, at the bottom edge of upper rooms and the top edge
    // of lower ones. The arrow starts 60 units inside and is 96 long, so it ends 36 units beyond
    // the door.
    const [door, inward] = index < 3 ? [y + 170, 60] : [y, -60];
    return `<rect x="${x}" y="${y}" width="320" height="170"/><path d="M${x + 160} ${door - inward}v${inward * 1.6}" class="way"/>
<text x="${x + 60}" y="${y + 95}">10${index + 1}</text>`;
  };
  return `<svg xmlns="http://www.w3.org/2000/svg" width="1200" height="680" viewBox="0 0 1200 680" font-family="sans-serif" font-size="32">
<style>rect{fill:#eef3fa;stroke:#33445c;stroke-width:5}.way{fill:none;stroke:#0d7040;stroke-width:9;marker-end:url(#tip)}</style>
<marker id="tip" viewBox="0 0 6 6" refX="3" refY="3" markerWidth="4" markerHeight="4" orient="auto"><path d="M0 0l6 3-6 3z" fill="#0d7040"/></marker>
<path fill="#fff" d="M0 0h1200v680H0z"/><text x="600" y="64" font-size="44" text-anchor="middle">${escape(title)}</text>
${Array.from({ length: 6 }, (_, index) => room(index)).join('')}
<path class="way" d="M560 350H70"/><path class="way" d="M620 350h510"/>
<g fill="#0d7040" font-weight="bold"><text x="14" y="400">出口</text><text x="1120" y="400">出口</text><text x="600" y="655" text-anchor="middle">撤离后到操场集合</text></g></svg>`;
};

/**
 * Shows just the last two characters of the name, which fit the small square at this size.
 */
export const drawPortrait = (name: string) =>
  svg(120, 120, name.slice(-2), 40, `<rect width="120" height="120" fill="hsl(${hue(name)} 42% 42%)"/>`);

/** Draws a person's card or licence, clearly marked as a sample. */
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

/** Creates a WAV file in place of a voice note or music. The `pitches` (in Hz) take turns, half a second each. */
export function tones(seconds: number, pitches: readonly number[]): Uint8Array {
  const rate = 8000;
  // A header of 44 bytes is followed by one byte per sample. The fill value 128 is silence in
  // unsigned 8-bit sound.
  const sound = Buffer.alloc(44 + rate * seconds, 128);
  sound.write('RIFF', 0);
  // The size in this field leaves out the first eight bytes, the tag and the field itself.
  sound.writeUInt32LE(sound.length - 8, 4);
  sound.write('WAVEfmt ', 8);
  sound.writeUInt32LE(16, 16);
  // Format 1 is plain PCM, followed by one channel. With one byte per sample, the byte rate below
  // equals the sample rate.
  sound.writeUInt16LE(1, 20);
  sound.writeUInt16LE(1, 22);
  sound.writeUInt32LE(rate, 24);
  sound.writeUInt32LE(rate, 28);
  sound.writeUInt16LE(1, 32);
  sound.writeUInt16LE(8, 34);
  sound.write('data', 36);
  sound.writeUInt32LE(rate * seconds, 40);
  for (let i = 44; i < sound.length; i++) {
    // The quotient grows by one every 4000 samples, or half a second: with two pitches, sample
    // 4000 uses the second and sample 8000 the first again. The list must not be empty.
    const pitch = pitches[Math.floor((i * 2) / rate) % pitches.length]!;
    // Swings by at most 24 around the midpoint, so values stay between 104 and 152 and cannot
    // overflow the byte.
    sound[i] = 128 + Math.round(24 * Math.sin((i * pitch * 2 * Math.PI) / rate));
  }
  return sound;
}
