import { Media } from '@capacitor-community/media';
import {
  Camera as Plugin,
  CameraErrorCode,
  EncodingType,
  MediaType,
  MediaTypeSelection,
  type MediaResult,
} from '@capacitor/camera';
import { Directory, Filesystem } from '@capacitor/filesystem';
import { PHOTO, type Camera, type Clip } from './camera';
import { getMediaType } from './media-kinds';
import { asJpeg, canDraw } from './pictures';

export class PhoneCamera implements Camera {
  async photo(): Promise<File | undefined> {
    const taken = await orNothing(
      Plugin.takePhoto({
        quality: PHOTO.quality * 100,
        targetWidth: PHOTO.side,
        targetHeight: PHOTO.side,
        correctOrientation: true,
        encodingType: EncodingType.JPEG,
        saveToGallery: false,
      }),
    );
    return taken && read(taken);
  }

  async clip(): Promise<Clip | undefined> {
    const recorded = await orNothing(
      Plugin.recordVideo({ saveToGallery: false, isPersistent: false, includeMetadata: true }),
    );
    return recorded && { file: await read(recorded), seconds: recorded.metadata?.duration };
  }

  async choose(limit: number, withClips: boolean): Promise<File[]> {
    try {
      const mediaType = withClips ? MediaTypeSelection.All : MediaTypeSelection.Photo;
      const { results } = await Plugin.chooseFromGallery({ mediaType, allowMultipleSelection: limit > 1, limit });
      return await Promise.all(results.map(read));
    } catch (error) {
      if ((error as { code?: string }).code === CameraErrorCode.ChooseMediaCancelled) return [];
      throw error;
    }
  }

  async save(picture: Blob, name: string): Promise<void> {
    const find = async () => (await Media.getAlbums()).albums.find((album) => album.name === name);
    if (!(await find())) await Media.createAlbum({ name });
    await Media.savePhoto({ path: await dataAddress(picture), albumIdentifier: (await find())?.identifier });
  }
}

/** A camera that the user closes, or that the phone doesn't open, gives nothing. */
function orNothing(result: Promise<MediaResult>): Promise<MediaResult | undefined> {
  return result.catch((error) => void console.debug('camera:', error));
}

async function read({ type, uri = '', webPath = '', thumbnail }: MediaResult): Promise<File> {
  try {
    const blob = await (await fetch(webPath)).blob();
    const name = (uri || webPath).replace(/\?.*/, '').replace(/.*\//, '');
    // Android's album holds pictures that its web view can't draw. The plugin has made a JPEG of each.
    if (type === MediaType.Photo && thumbnail && !getMediaType(name) && !(await canDraw(blob))) {
      return asJpeg(await (await fetch(`data:image/jpeg;base64,${thumbnail}`)).blob(), name);
    }
    return new File([blob], name, { type: blob.type });
  } finally {
    removeCopy(uri).catch((error) => console.debug('copy:', error));
  }
}

/** On an iPhone the plugin copies each clip of the album into a folder of the app, and leaves it there. */
async function removeCopy(uri: string): Promise<void> {
  // One plain name in that folder, and nothing that leads out of it: the rest may be the user's own.
  const [, path] = /\/Documents\/(ion_ios_camera_videos\/[^/%]+\.\w+)$/.exec(decodeURI(uri)) ?? [];
  if (path) await Filesystem.deleteFile({ directory: Directory.Documents, path });
}

function dataAddress(content: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });
}
