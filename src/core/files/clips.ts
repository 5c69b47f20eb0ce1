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

/** Converts an iPhone's clip (.mov) to MP4. Copies picture and sound without encoding them again. */
export async function toMpeg4(clip: File): Promise<Blob> {
  // A blob, because a long clip may not fit into memory. Browsers can keep blobs on disk, and slicing copies nothing.
  let copy = new Blob();
  const writable = new WritableStream<StreamTargetChunk>({
    // A chunk can also overwrite an earlier part of the file.
    write: ({ data, position }) => {
      copy = new Blob([copy.slice(0, position), data, copy.slice(position + data.length)]);
    },
  });
  const input = new Input({ source: new BlobSource(clip), formats: [QTFF, MP4] });
  const target = new StreamTarget(writable, { chunked: true });
  const output = new Output({ format: new Mp4OutputFormat({ fastStart: false }), target });
  const conversion = await Conversion.init({ input, output, copy: { mode: 'forced' } });
  // Tracks that can't be copied are left out silently. Each type must keep at least one track.
  const keptTypes = conversion.utilizedTracks.map(({ type }) => type);
  const isComplete = conversion.discardedTracks.every(({ track }) => keptTypes.includes(track.type));
  if (!conversion.isValid || !isComplete) throw new Error('不支持该视频格式');
  await conversion.execute();
  return copy;
}
