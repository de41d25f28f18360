// Places a part of a recording's picture on the frame, upright.
import type { Box } from '../../../shared/video/footage/edl.ts';
import type { Rotation } from './decoder.ts';

type Picture = VideoFrame | HTMLVideoElement;

function sizeOf(picture: Picture): [width: number, height: number] {
  return picture instanceof HTMLVideoElement
    ? [picture.videoWidth, picture.videoHeight]
    : [picture.displayWidth, picture.displayHeight];
}

/** `crop` is in shares of the upright picture, and `dest` in pixels of the frame. */
export function drawSegmentFrame(
  brush: CanvasRenderingContext2D,
  picture: Picture,
  rotation: Rotation,
  crop: Box,
  dest: Box,
): void {
  const [width, height] = sizeOf(picture);
  if (rotation === 0) {
    const from = [crop.x * width, crop.y * height, crop.w * width, crop.h * height] as const;
    brush.drawImage(picture, ...from, dest.x, dest.y, dest.w, dest.h);
    return;
  }
  const [uprightWidth, uprightHeight] = rotation === 180 ? [width, height] : [height, width];
  const scaleX = dest.w / (crop.w * uprightWidth);
  const scaleY = dest.h / (crop.h * uprightHeight);
  brush.save();
  brush.beginPath();
  brush.rect(dest.x, dest.y, dest.w, dest.h);
  brush.clip();
  brush.translate(dest.x - crop.x * uprightWidth * scaleX, dest.y - crop.y * uprightHeight * scaleY);
  brush.scale(scaleX, scaleY);
  if (rotation === 90) brush.translate(uprightWidth, 0);
  if (rotation === 180) brush.translate(uprightWidth, uprightHeight);
  if (rotation === 270) brush.translate(0, uprightHeight);
  brush.rotate((rotation * Math.PI) / 180);
  brush.drawImage(picture, 0, 0);
  brush.restore();
}
