import {
  BlobSource,
  Conversion,
  Input,
  MP4,
  Mp4OutputFormat,
  Output,
  QTFF,
  StreamTarget,
  type StreamTargetChunk,
} from 'mediabunny';

/** Moves picture and sound of an iPhone's clip, as they are, into the container that every phone and browser reads. */
export async function toMpeg4(clip: File): Promise<Blob> {
  // A page hasn't the memory for a long clip. A blob's content lies outside of it, and slices copy nothing.
  let copy = new Blob();
  const writable = new WritableStream<StreamTargetChunk>({
    // The last piece corrects the length that stands near the beginning.
    write: ({ data, position }) => {
      copy = new Blob([copy.slice(0, position), data, copy.slice(position + data.length)]);
    },
  });
  const input = new Input({ source: new BlobSource(clip), formats: [QTFF, MP4] });
  const target = new StreamTarget(writable, { chunked: true });
  const output = new Output({ format: new Mp4OutputFormat({ fastStart: false }), target });
  const conversion = await Conversion.init({ input, output, copy: { mode: 'forced' } });
  // It would leave out what doesn't fit, and go on.
  const kept = conversion.utilizedTracks.map(({ type }) => type);
  const whole = conversion.discardedTracks.every(({ track }) => kept.includes(track.type));
  if (!conversion.isValid || !whole) throw new Error('不支持该视频格式');
  await conversion.execute();
  return copy;
}
