// Opens a finished video as a player would, and seeks to its middle.
import { withTimeout } from '../../../shared/basics/time.ts';

/** Long, because a busy computer is no fault of the file. */
const OPEN_LIMIT_MS = 300_000;

export interface PlayerSight {
  width: number;
  height: number;
  duration: number;
}

function seekToMiddle(player: HTMLVideoElement): Promise<PlayerSight> {
  return new Promise((resolve, reject) => {
    player.addEventListener('error', () => {
      const { message, code = '?' } = player.error ?? {};
      reject(new Error(message || `media error ${code}`));
    });
    player.addEventListener('loadedmetadata', () => (player.currentTime = player.duration / 2));
    player.addEventListener('seeked', () =>
      resolve({ width: player.videoWidth, height: player.videoHeight, duration: player.duration }),
    );
  });
}

export async function openInPlayer(file: Blob): Promise<PlayerSight> {
  const url = URL.createObjectURL(new Blob([file], { type: 'video/mp4' }));
  const player = document.createElement('video');
  player.muted = true;
  player.preload = 'auto';
  try {
    const seen = seekToMiddle(player);
    player.src = url;
    return await withTimeout(seen, OPEN_LIMIT_MS, 'timed out opening the file');
  } finally {
    player.removeAttribute('src');
    player.load();
    URL.revokeObjectURL(url);
  }
}
