// Decodes every frame of a finished video, and keeps pictures of those that were asked for.
import { sleep } from '../../../shared/basics/time.ts';
import type { Grab } from '../../../shared/video-render/port-messages.ts';
import type { Mp4Track } from './inspect.ts';
import type { ByteReader } from './read-box.ts';
import { RangeCache } from './sample-bytes.ts';

const MOST_WAITING = 16;
const TOLD_FRAMES = 100;
const SECOND_US = 1_000_000;
const JPEG_QUALITY = 0.92;

async function toJpeg(frame: VideoFrame): Promise<Uint8Array> {
  const canvas = new OffscreenCanvas(frame.displayWidth, frame.displayHeight);
  canvas.getContext('2d')?.drawImage(frame, 0, 0);
  frame.close();
  const jpeg = await canvas.convertToBlob({ type: 'image/jpeg', quality: JPEG_QUALITY });
  return new Uint8Array(await jpeg.arrayBuffer());
}

/** Fails with the decoder's own words. */
export async function decodeAll(
  track: Mp4Track,
  read: ByteReader,
  grab: readonly number[],
  onProgress: (frames: number) => void,
): Promise<{ frames: number; grabs: Grab[] }> {
  const { timescale, deltas, offsets, sizes, codec, config } = track;
  const step = deltas[0] ?? 0;
  const toUs = (ticks: number) => Math.round((ticks / timescale) * SECOND_US);
  const grabs: Promise<Grab>[] = [];
  let frames = 0;
  let fault: DOMException | undefined;
  const decoder = new VideoDecoder({
    output: (picture) => {
      if (++frames % TOLD_FRAMES === 0) onProgress(frames);
      const frame = Math.round((picture.timestamp * timescale) / SECOND_US / step);
      if (grab.includes(frame)) grabs.push(toJpeg(picture).then((jpeg) => ({ frame, jpeg })));
      else picture.close();
    },
    error: (error) => (fault ??= error),
  });
  decoder.configure({ codec, description: config ?? undefined });

  const keys = track.syncSamples && new Set(track.syncSamples);
  const places = offsets.map((offset, at) => ({ offset, size: sizes[at] ?? 0 }));
  const bytes = new RangeCache(read);
  for (let at = 0; at < places.length && !fault; at++) {
    while (decoder.decodeQueueSize > MOST_WAITING && !fault) await sleep(1);
    const data = await bytes.get(places, at);
    if (fault) break;
    const shownAt = at * step + (track.compositionOffsets?.[at] ?? 0) - track.editMediaTime;
    const type = !keys || keys.has(at + 1) ? 'key' : 'delta';
    decoder.decode(new EncodedVideoChunk({ type, data, timestamp: toUs(shownAt), duration: toUs(step) }));
  }
  // A decoder that failed has told why, which says more than its refusal to go on.
  await decoder.flush().catch((error: unknown) => {
    throw fault ?? error;
  });
  if (fault) throw fault;
  decoder.close();
  return { frames, grabs: (await Promise.all(grabs)).toSorted((a, b) => a.frame - b.frame) };
}
