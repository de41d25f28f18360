// A chosen picture as the small square that a review carries. Drawing it anew also drops its location and other metadata.

const REVIEW_PHOTO_SIZE = 400;
const JPEG_QUALITY = 0.86;

export interface ReviewPhoto {
  bytes: Uint8Array;
  /** Release it with `URL.revokeObjectURL`. */
  previewUrl: string;
}

export async function shrinkPhoto(file: Blob): Promise<ReviewPhoto> {
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d');
  if (!context) throw new Error('no canvas');

  const bitmap = await createImageBitmap(file);
  const side = Math.min(bitmap.width, bitmap.height);
  const size = Math.min(side, REVIEW_PHOTO_SIZE);
  canvas.width = size;
  canvas.height = size;
  // JPEG has no transparency, and would turn it black.
  context.fillStyle = 'white';
  context.fillRect(0, 0, size, size);
  context.imageSmoothingQuality = 'high';
  context.drawImage(
    bitmap,
    (bitmap.width - side) / 2,
    (bitmap.height - side) / 2,
    side,
    side,
    0,
    0,
    size,
    size,
  );
  bitmap.close();

  const jpeg = await new Promise<Blob | null>((resolve) =>
    canvas.toBlob(resolve, 'image/jpeg', JPEG_QUALITY),
  );
  if (!jpeg) throw new Error('no image');
  return { bytes: new Uint8Array(await jpeg.arrayBuffer()), previewUrl: URL.createObjectURL(jpeg) };
}
