import { Media } from '@capacitor-community/media';
import {
  Camera as Plugin,
  CameraErrorCode,
  EncodingType,
  MediaTypeSelection,
  type MediaResult,
} from '@capacitor/camera';
import { PHOTO, type Camera, type Clip } from './camera';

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

async function read({ uri = '', webPath = '' }: MediaResult): Promise<File> {
  const blob = await (await fetch(webPath)).blob();
  const name = (uri || webPath).replace(/\?.*/, '').replace(/.*\//, '');
  return new File([blob], name, { type: blob.type });
}

function dataAddress(content: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    reader.onload = () => resolve(reader.result as string);
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(content);
  });
}
