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
    const taken = await orUndefined(
      Plugin.takePhoto({
        quality: PHOTO.quality * 100,
        targetWidth: PHOTO.side,
        targetHeight: PHOTO.side,
        correctOrientation: true,
        encodingType: EncodingType.JPEG,
        saveToGallery: false,
      }),
    );
    return taken && toFile(taken);
  }

  async clip(): Promise<Clip | undefined> {
    const recorded = await orUndefined(
      Plugin.recordVideo({ saveToGallery: false, isPersistent: false, includeMetadata: true }),
    );
    return recorded && { file: await toFile(recorded), seconds: recorded.metadata?.duration };
  }

  async choose(limit: number, withClips: boolean): Promise<File[]> {
    try {
      const mediaType = withClips ? MediaTypeSelection.All : MediaTypeSelection.Photo;
      const { results } = await Plugin.chooseFromGallery({ mediaType, allowMultipleSelection: limit > 1, limit });
      return await Promise.all(results.map(toFile));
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

/** Returns undefined if the camera is closed or can't be opened. */
function orUndefined(result: Promise<MediaResult>): Promise<MediaResult | undefined> {
  return result.catch((error) => void console.debug('camera:', error));
}

async function toFile({ type, uri = '', webPath = '', thumbnail }: MediaResult): Promise<File> {
  try {
    const blob = await (await fetch(webPath)).blob();
    const name = (uri || webPath).replace(/\?.*/, '').replace(/.*\//, '');
    // The web view can't draw some pictures in Android's album. Their JPEG thumbnails replace them.
    if (type === MediaType.Photo && thumbnail && !getMediaType(name) && !(await canDraw(blob))) {
      return asJpeg(await (await fetch(`data:image/jpeg;base64,${thumbnail}`)).blob(), name);
    }
    return new File([blob], name, { type: blob.type });
  } finally {
    removeCopy(uri).catch((error) => console.debug('copy:', error));
  }
}

/** Deletes the plugin's copy of a chosen clip. On iPhones, the plugin doesn't delete these copies itself. */
async function removeCopy(uri: string): Promise<void> {
  // The folder `Documents` also contains the user's downloads, which must stay.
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
