import { picks, type PickedFile } from './browser-device';
import { PHOTO, type Camera, type Clip } from './camera';
import { shrinkPicture } from './pictures';

/** Returns the files set by `browserDevice.pick`, or else opens the browser's file dialog. */
export class BrowserCamera implements Camera {
  async photo(): Promise<File | undefined> {
    const [photo] = await chooseFiles({ accept: 'image/*', capture: 'environment' });
    return photo && shrinkPicture(photo, PHOTO);
  }

  async clip(): Promise<Clip | undefined> {
    const [file] = await chooseFiles({ accept: 'video/*', capture: 'environment' });
    return file && { file };
  }

  choose(limit: number, withClips: boolean): Promise<File[]> {
    return chooseFiles({ accept: withClips ? 'image/*,video/*' : 'image/*', multiple: limit > 1 });
  }

  /** Downloads the picture, because browsers have no album. */
  async save(picture: Blob, album: string): Promise<void> {
    const link = document.createElement('a');
    link.href = URL.createObjectURL(picture);
    link.download = `${album}.png`;
    link.click();
    URL.revokeObjectURL(link.href);
  }
}

async function chooseFiles(options: Partial<HTMLInputElement>): Promise<File[]> {
  const picked = picks.takeGiven();
  return picked ? picked.map(toFile) : openDialog(options);
}

function openDialog(options: Partial<HTMLInputElement>): Promise<File[]> {
  const input = document.createElement('input');
  Object.assign(input, { type: 'file', ...options });
  return new Promise((resolve) => {
    input.onchange = () => resolve([...(input.files ?? [])]);
    input.oncancel = () => resolve([]);
    input.click();
  });
}

function toFile({ name, type, base64 }: PickedFile): File {
  return new File([Uint8Array.from(atob(base64), (letter) => letter.charCodeAt(0))], name, { type });
}
