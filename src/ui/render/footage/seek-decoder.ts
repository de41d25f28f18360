// The way to a recording's frames that always exists: a player element that seeks. Slower, and less exact.
import { sleep, withTimeout } from '../../../shared/basics/time.ts';
import type { FootageDecoder } from './decoder.ts';

const OPEN_LIMIT_MS = 30_000;
const SEEK_LIMIT_MS = 60_000;
/** When the seek has ended by then and no picture was reported, there is none to come. */
const PICTURE_LIMIT_MS = 250;
const USUAL_FPS = 30;
const MOST_NUDGE_MS = 2;
const SAME_TIME_SECONDS = 0.0001;

function opened(player: HTMLVideoElement): Promise<void> {
  return new Promise((resolve, reject) => {
    player.addEventListener('loadeddata', () => resolve(), { once: true });
    player.addEventListener('error', () => reject(new Error("this video can't be played here")), {
      once: true,
    });
  });
}

function nextPicture(player: HTMLVideoElement): Promise<void> {
  return new Promise((resolve) => player.requestVideoFrameCallback(() => resolve()));
}

async function seek(player: HTMLVideoElement, seconds: number): Promise<void> {
  const sought = new Promise<void>((resolve) =>
    player.addEventListener('seeked', () => resolve(), { once: true }),
  );
  const picture = Promise.race([nextPicture(player), sleep(PICTURE_LIMIT_MS)]);
  player.currentTime = seconds;
  await withTimeout(sought, SEEK_LIMIT_MS, 'the video would not seek');
  await picture;
}

export async function openSeekDecoder(url: string, fps = USUAL_FPS): Promise<FootageDecoder> {
  const player = document.createElement('video');
  Object.assign(player, { muted: true, preload: 'auto', playsInline: true, crossOrigin: 'anonymous' });
  const close = () => {
    player.removeAttribute('src');
    player.load();
  };
  const ready = opened(player);
  player.src = url;
  try {
    await withTimeout(ready, OPEN_LIMIT_MS, 'the video would not open');
  } catch (error) {
    close();
    throw error;
  }
  return {
    kind: 'seek',
    width: player.videoWidth,
    height: player.videoHeight,
    durationMs: Number.isFinite(player.duration) ? player.duration * 1000 : 0,
    rotation: 0,
    async frameAt(ms) {
      // A little way into the wanted frame, whose start may be rounded either way.
      const nudge = Math.min(MOST_NUDGE_MS, 1000 / fps / 4);
      const seconds = Math.max(0, ms + nudge) / 1000;
      const isThere = Math.abs(player.currentTime - seconds) < SAME_TIME_SECONDS;
      if (!isThere || player.readyState < HTMLMediaElement.HAVE_CURRENT_DATA) await seek(player, seconds);
      return player;
    },
    close,
  };
}
