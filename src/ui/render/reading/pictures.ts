// Scales and converts pictures. A large one would hold the main process up for as long as it takes to decode.

async function decode(address: string): Promise<ImageBitmap> {
  return createImageBitmap(await (await fetch(address)).blob());
}

function drawn(picture: ImageBitmap, background?: string): HTMLCanvasElement {
  const { width, height } = picture;
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const brush = canvas.getContext('2d');
  if (!brush) throw new Error('the page has no canvas to draw on');
  if (background) {
    brush.fillStyle = background;
    brush.fillRect(0, 0, width, height);
  }
  brush.drawImage(picture, 0, 0);
  picture.close();
  return canvas;
}

/** A PNG picture as a data address, at most `maxWidth` wide. */
export async function shrinkPicture(address: string, maxWidth: number): Promise<string> {
  const whole = await decode(address);
  if (whole.width <= maxWidth) return drawn(whole).toDataURL('image/png');
  const size: ImageBitmapOptions = { resizeWidth: maxWidth, resizeQuality: 'high' };
  const small = await createImageBitmap(whole, size);
  whole.close();
  return drawn(small).toDataURL('image/png');
}

/** A JPEG picture as a data address. What was clear becomes white, like paper. */
export async function toJpeg(address: string, quality: number): Promise<string> {
  return drawn(await decode(address), 'white').toDataURL('image/jpeg', quality);
}
