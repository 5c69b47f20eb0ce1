import { effect, linkedSignal, type Signal } from '@angular/core';
import { deployment } from '../../core/deployment';

/** What the storage is asked for: the picture 10 s into the clip, or its last one. */
const SNAPSHOT = 'x-oss-process=video/snapshot,t_10000,w_500,h_0,m_fast,f_jpg';

/** The address of a clip's cover; nothing for a clip on this phone, or in the storage that makes none. */
export function getVideoCoverImage(url: string): string | undefined {
  if (url.startsWith('blob:') || url.split('/')[2]?.includes(deployment.obsHost ?? 'myhuaweicloud')) return undefined;
  return `${url}${url.includes('?') ? '&' : '?'}${SNAPSHOT}`;
}

export interface Still {
  /** For a picture element; nothing while there is none. */
  readonly source: Signal<string | undefined>;
  /** The picture element couldn't show it. */
  failed(): void;
}

/** What stands for an attachment: a picture itself, the storage's cover of a clip, or else the clip's first frame. */
export function still(url: () => string | undefined, clip: () => boolean): Still {
  const source = linkedSignal(() => {
    const address = url();
    return address && clip() ? getVideoCoverImage(address) : address;
  });
  effect(() => {
    const address = url();
    if (!address || !clip() || source()) return;
    firstFrame(address).then(
      (frame) => url() === address && source.set(frame),
      (error) => console.debug('no still:', error),
    );
  });
  return { source: source.asReadonly(), failed: () => source.set(undefined) };
}

async function firstFrame(url: string): Promise<string> {
  const video = document.createElement('video');
  // The browser lets the clip be drawn only if its storage allows it.
  video.crossOrigin = 'anonymous';
  video.muted = true;
  video.playsInline = true;
  video.preload = 'metadata';
  try {
    await new Promise((resolve, reject) => {
      video.onloadeddata = resolve;
      video.onerror = reject;
      // Many clips begin in the dark.
      video.src = `${url}#t=0.5`;
    });
    // Many Android phones can't decode an iPhone's HEVC clips and load only their sound.
    if (!video.videoWidth) throw new Error('no readable picture');
    const canvas = document.createElement('canvas');
    canvas.width = 240;
    canvas.height = (240 * video.videoHeight) / video.videoWidth;
    canvas.getContext('2d')?.drawImage(video, 0, 0, canvas.width, canvas.height);
    return canvas.toDataURL('image/jpeg', 0.5);
  } finally {
    // A phone has only a few decoders.
    video.removeAttribute('src');
    video.load();
  }
}
