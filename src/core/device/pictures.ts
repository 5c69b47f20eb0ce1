/** Pixels of a saved picture for each one of the page: phones have finer screens than this. */
const SHARP = 2;
/** On a larger canvas older iPhones draw nothing. */
const MOST_PIXELS = 16e6;

/**
 * Makes a picture fit into a square and writes it as a JPEG. A long one, as phones make of a chat, may be longer: its
 * text can still be read. What the phone can't draw, a clip say, stays as it is.
 */
export async function shrinkPicture(file: File, { side, quality }: { side: number; quality: number }): Promise<File> {
  const picture = await createImageBitmap(file).catch(() => undefined);
  if (!picture) return file;
  const { width, height } = picture;
  const wanted = Math.max(side / Math.max(width, height), side / 3 / Math.min(width, height));
  const scale = Math.min(1, wanted, Math.sqrt(MOST_PIXELS / (width * height)));
  const canvas = document.createElement('canvas');
  canvas.width = Math.round(width * scale);
  canvas.height = Math.round(height * scale);
  const pen = canvas.getContext('2d');
  if (!pen) return file;
  // A JPEG knows no transparency: without a ground it would turn black.
  pen.fillStyle = '#fff';
  pen.fillRect(0, 0, canvas.width, canvas.height);
  pen.drawImage(picture, 0, 0, canvas.width, canvas.height);
  picture.close();
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/jpeg', quality));
  return blob ? asJpeg(blob, file.name) : file;
}

/** The file of a JPEG that was made of the picture with that name. */
export function asJpeg(jpeg: Blob, name: string): File {
  return new File([jpeg], name.replace(/(\.[^.]*)?$/, '.jpg'), { type: jpeg.type });
}

/** Whether the phone knows that kind of picture. It reads the head alone: a whole photo takes 50 MB of memory. */
export async function canDraw(picture: Blob): Promise<boolean> {
  const image = new Image();
  image.src = URL.createObjectURL(picture);
  const known = await new Promise<boolean>((resolve) => {
    image.onload = () => resolve(true);
    image.onerror = () => resolve(false);
  });
  URL.revokeObjectURL(image.src);
  return known;
}

/** A picture of the page's part with the id "shotArea", as it looks now. It shows texts and drawings, no photos. */
export async function pageShot(): Promise<Blob> {
  const area = document.getElementById('shotArea');
  if (!area) throw new Error('nothing to draw');
  const { offsetWidth: width, offsetHeight: height } = area;
  const copy = withItsStyles(area) as HTMLElement;
  // Its place in the page means nothing in the picture.
  Object.assign(copy.style, { position: 'static', margin: '0' });
  const content = new XMLSerializer().serializeToString(copy);
  const picture = new Image();
  picture.src = `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"><foreignObject width="100%" height="100%">${content}</foreignObject></svg>`,
  )}`;
  await picture.decode();
  const canvas = Object.assign(document.createElement('canvas'), { width: width * SHARP, height: height * SHARP });
  canvas.getContext('2d')?.drawImage(picture, 0, 0, canvas.width, canvas.height);
  return new Promise((resolve, reject) =>
    canvas.toBlob((blob) => (blob ? resolve(blob) : reject(new Error('not drawn'))), 'image/png'),
  );
}

/** Outside the page its style sheets don't reach the copy. */
function withItsStyles(element: Element): Element {
  const copy = element.cloneNode() as Element;
  const style = getComputedStyle(element);
  copy.setAttribute('style', [...style].map((name) => `${name}:${style.getPropertyValue(name)}`).join(';'));
  const children = [...element.childNodes].map((node) =>
    node instanceof Element ? withItsStyles(node) : node.cloneNode(),
  );
  copy.append(...children);
  return copy;
}
