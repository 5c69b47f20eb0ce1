/** Makes a `pageShot` look sharp on phones. */
const PIXEL_RATIO = 2;
/** Older iPhones draw nothing on a larger canvas. */
const MAX_PIXELS = 16e6;

/**
 * Converts a picture to JPEG and shrinks its longer side to `side` pixels. Long screenshots stay larger, so that their
 * texts remain readable. Clips and other files that the phone can't draw stay unchanged.
 */
export async function shrinkPicture(file: File, { side, quality }: { side: number; quality: number }): Promise<File> {
  const picture = await createImageBitmap(file).catch(() => undefined);
  if (!picture) return file;
  const { width, height } = picture;
  const wantedScale = Math.max(side / Math.max(width, height), side / 3 / Math.min(width, height));
  const scale = Math.min(1, wantedScale, Math.sqrt(MAX_PIXELS / (width * height)));
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(width * scale);
  canvas.height = Math.round(height * scale);
  const context = canvas.getContext('2d');
  if (!context) return file;
  // JPEG has no transparency: without a background, transparent parts would turn black.
  context.fillStyle = '#fff';
  context.fillRect(0, 0, canvas.width, canvas.height);
  context.drawImage(picture, 0, 0, canvas.width, canvas.height);
  picture.close();
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality));
  return blob ? asJpeg(blob, file.name) : file;
}

export function asJpeg(jpeg: Blob, name: string): File {
  return new File([jpeg], name.replace(/(\.[^.]*)?$/, '.jpg'), { type: jpeg.type });
}

/** Whether the phone can draw the picture. Doesn't decode the picture, because that would take 50 MB of memory. */
export async function canDraw(picture: Blob): Promise<boolean> {
  const image = new Image();
  image.src = URL.createObjectURL(picture);
  const isDrawable = await new Promise<boolean>((resolve) => {
    image.onload = () => resolve(true);
    image.onerror = () => resolve(false);
  });
  URL.revokeObjectURL(image.src);
  return isDrawable;
}

/**
 * Returns a PNG of the element with the id "shotArea". The element's photos are missing, because the PNG is drawn from
 * an SVG, which can't load them.
 */
export async function pageShot(): Promise<Blob> {
  const area = document.getElementById('shotArea');
  if (!area) throw new Error('nothing to draw');
  const { offsetWidth: width, offsetHeight: height } = area;
  const copy = cloneWithStyles(area) as HTMLElement;
  // Removes the position that the element has in the page.
  Object.assign(copy.style, { position: 'static', margin: '0' });
  const content = new XMLSerializer().serializeToString(copy);
  const picture = new Image();
  picture.src = `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><foreignObject width="100%" height="100%">${content}</foreignObject></svg>`,
  )}`;
  await picture.decode();
  const canvas = Object.assign(document.createElement('canvas'), {
    width: width * PIXEL_RATIO,
    height: height * PIXEL_RATIO,
  });
  canvas.getContext('2d')?.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return new Promise((resolve, reject) =>
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('not drawn'))), 'image/png'),
  );
}

/** Copies an element with its styles, because style sheets don't apply inside a picture. */
function cloneWithStyles(element: Element): Element {
  const copy = element.cloneNode() as Element;
  const style = getComputedStyle(element);
  copy.setAttribute('style', [...style].map((name) => `${name}:${style.getPropertyValue(name)}`).join(';'));
  const children = [...element.childNodes].map((node) =>
    node instanceof Element ? cloneWithStyles(node) : node.cloneNode(),
  );
  copy.append(...children);
  return copy;
}
