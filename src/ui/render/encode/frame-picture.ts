// A drawn frame as the encoder takes it: without the marker's rows, and with its time.
import { isMarkedAs, MARKER_AT } from '../../../shared/video-render/frame-marker.ts';
import type { ToEncoder, VideoFacts } from '../../../shared/video-render/port-messages.ts';

export type FrameMessage = Extract<ToEncoder, { t: 'frame' }>;

const SECOND_US = 1_000_000;

/** The main process has not looked into a PNG, so its marker is read here. */
async function checkMarker(picture: VideoFrame, frame: number, height: number): Promise<void> {
  const pixel = new Uint8Array(4);
  const rect = { x: MARKER_AT.x, y: height + MARKER_AT.y, width: 1, height: 1 };
  await picture.copyTo(pixel, { rect, format: 'RGBA' });
  const [red = 0, green = 0, blue = 0] = pixel;
  if (!isMarkedAs(frame, red, green, blue)) throw new Error(`frame ${frame} never painted`);
}

async function decodePng({ f, buf }: FrameMessage, height: number): Promise<VideoFrame> {
  const decoder = new ImageDecoder({ data: buf, type: 'image/png' });
  try {
    const { image } = await decoder.decode();
    await checkMarker(image, f, height);
    return image;
  } finally {
    decoder.close();
  }
}

export const timesOf = (frame: number, fps: number) => ({
  timestamp: Math.round((frame * SECOND_US) / fps),
  duration: Math.round(SECOND_US / fps),
});

export async function pictureOf(
  message: FrameMessage,
  { width, height, fps }: VideoFacts,
): Promise<VideoFrame> {
  const look = {
    ...timesOf(message.f, fps),
    visibleRect: { x: 0, y: 0, width, height },
    displayWidth: width,
    displayHeight: height,
  };
  if (!message.png) {
    const { buf, w, h } = message;
    return new VideoFrame(buf, { ...look, format: 'BGRA', codedWidth: w, codedHeight: h });
  }
  const whole = await decodePng(message, height);
  const picture = new VideoFrame(whole, look);
  whole.close();
  return picture;
}
