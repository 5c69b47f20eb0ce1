import { Injectable, inject } from '@angular/core';
import { CAMERA } from '../device/camera';
import { getFileType, getMediaType } from '../device/media-kinds';
import { shrinkPicture } from '../device/pictures';
import { PermissionService } from '../dialogs/permission.service';
import { SIGNED_ELSEWHERE, UtilService } from '../dialogs/util.service';
import { UploadService } from './upload.service';

/** 100 for pictures only, 101 for pictures and clips. */
export type SelectMode = 100 | 101;

const MB = 1024 * 1024;
const MAX_SIZE = 180 * MB;
const MIN_SIZE_TO_COMPRESS = 0.1 * MB;
const ALBUM_PICTURE = { side: 2048, quality: 0.5 };
const MAX_CLIP_SECONDS = 15;

@Injectable({ providedIn: 'root' })
export class CaptureService {
  private readonly camera = inject(CAMERA);
  private readonly permission = inject(PermissionService);
  private readonly upload = inject(UploadService);
  private readonly util = inject(UtilService);

  async takePhoto(): Promise<File | undefined> {
    const granted = await this.permission.requestCamera('拍照功能需要开启相机权限');
    return granted ? this.tryCapture(async () => (await this.camera()).photo()) : undefined;
  }

  async captureVideo(): Promise<File | undefined> {
    const granted = await this.permission.requestCamera('视频拍摄功能需要开启相机权限');
    const clip = granted ? await this.tryCapture(async () => (await this.camera()).clip()) : undefined;
    // Doesn't refuse long clips: the app can't stop the camera, and the user may not be able to film the scene again.
    if (clip?.seconds && clip.seconds > MAX_CLIP_SECONDS + 1) {
      this.util.presentToast(`视频超过${MAX_CLIP_SECONDS}秒，上传会比较慢`);
    }
    if (!clip) return undefined;
    const uncover = this.util.presentLoading();
    return asMpeg4(clip.file).finally(uncover);
  }

  /** First checks whether files can be uploaded. */
  async pickPhotos(maxImgs = 9, type: SelectMode = 101): Promise<File[]> {
    const uncover = this.util.presentLoading();
    const ready = await this.upload.loadOss();
    uncover();
    if (!ready) {
      // The alert would cover the toast that tells the reason.
      if (this.util.toast() !== SIGNED_ELSEWHERE) this.util.presentAlert('获取授权失败');
      return [];
    }
    if (!(await this.permission.requestStorage('选择相册功能需要开启媒体访问权限'))) return [];
    try {
      const files = await (await this.camera()).choose(maxImgs, type === 101);
      const fitting = files.filter(({ size }) => size <= MAX_SIZE);
      if (fitting.length < files.length) this.util.presentToast('文件不能超过180MB');
      // Browsers and older phones ignore `maxImgs`.
      if (fitting.length > maxImgs) this.util.presentToast(`最多可选择${maxImgs}个文件`);
      const uncover = this.util.presentLoading();
      return await compress(fitting.slice(0, maxImgs)).finally(uncover);
    } catch (error) {
      console.debug('album:', error);
      this.util.presentAlert('获取图片失败');
      return [];
    }
  }

  /** Saves a picture to the phone's album. Returns false if it wasn't saved. */
  async downloadPhoto(picture: Blob): Promise<boolean> {
    if (!(await this.permission.requestStorage('保存到相册需要开启存储权限'))) return false;
    try {
      await (await this.camera()).save(picture, 'AccessQr');
      return true;
    } catch (error) {
      console.debug('album:', error);
      this.util.presentToast('保存失败，请重试');
      return false;
    }
  }

  private async tryCapture<T>(capture: () => Promise<T>): Promise<T | undefined> {
    try {
      return await capture();
    } catch (error) {
      this.util.presentAlert(`读取文件失败！${error instanceof Error ? error.message : ''}`);
      return undefined;
    }
  }
}

/**
 * Shrinks large pictures and converts formats such as HEIC and MOV, one file at a time: several decoded photos don't
 * fit into a phone's memory.
 */
async function compress(files: File[]): Promise<File[]> {
  const compressed: File[] = [];
  for (const picked of files) {
    const file = await asMpeg4(picked);
    const isLarge = file.size > MIN_SIZE_TO_COMPRESS && file.type.startsWith('image/') && file.type !== 'image/gif';
    compressed.push(isLarge || !getMediaType(file.name) ? await shrinkPicture(file, ALBUM_PICTURE) : file);
  }
  return compressed;
}

/** Converts the clips of iPhones (.mov) to MP4. */
async function asMpeg4(file: File): Promise<File> {
  if (getFileType(file.name) !== 'mov') return file;
  const name = file.name.replace(/\.[^.]*$/, '.mp4');
  try {
    const { toMpeg4 } = await import('./clips');
    return new File([await toMpeg4(file)], name, { type: 'video/mp4' });
  } catch (error) {
    console.debug('clip:', error);
    // Renames the clip anyway: most players can play it, and the app wouldn't recognize ".mov" as a clip.
    return new File([file], name, { type: 'video/mp4' });
  }
}
