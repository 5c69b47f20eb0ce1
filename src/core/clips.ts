import { BlobSource, BufferTarget, Conversion, Input, MP4, Mp4OutputFormat, Output, QTFF } from 'mediabunny';

/** Moves picture and sound of an iPhone's clip, as they are, into the container that every phone and browser reads. */
export async function toMpeg4(clip: File): Promise<ArrayBuffer> {
  const input = new Input({ source: new BlobSource(clip), formats: [QTFF, MP4] });
  const target = new BufferTarget();
  const output = new Output({ format: new Mp4OutputFormat(), target });
  const conversion = await Conversion.init({ input, output, copy: { mode: 'forced' } });
  // It would leave out what doesn't fit, and go on.
  const kept = conversion.utilizedTracks.map(({ type }) => type);
  const whole = conversion.discardedTracks.every(({ track }) => kept.includes(track.type));
  if (!conversion.isValid || !whole) throw new Error('不支持该视频格式');
  await conversion.execute();
  return target.buffer as ArrayBuffer;
}
