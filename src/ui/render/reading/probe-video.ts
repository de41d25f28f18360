// Measures a recording with a player, whose word on size and length is what a viewer sees.
import { roundTo } from '../../../shared/basics/numbers.ts';
import { withTimeout } from '../../../shared/basics/time.ts';

const METADATA_LIMIT_MS = 30_000;
const WATCH_LIMIT_MS = 2500;
const FRAMES_WATCHED = 14;
/** Between two frames, in seconds. */
const [LEAST_STEP, MOST_STEP] = [0.002, 0.2];
const STEPS_NEEDED = 4;
const NAMED_RATES = [23.976, 24, 25, 29.97, 30, 48, 50, 59.94, 60, 90, 120];
const RATE_TOLERANCE = 0.03;

/** From the times of frames that follow each other, in seconds. 0 when they do not tell. */
export function frameRate(times: readonly number[]): number {
  const steps = times
    .flatMap((time, at) => (at > 0 ? [time - (times[at - 1] ?? 0)] : []))
    .filter((step) => step > LEAST_STEP && step < MOST_STEP)
    .sort((one, other) => one - other);
  const [smallest, median] = [steps[0], steps[Math.floor(steps.length / 2)]];
  if (steps.length < STEPS_NEEDED || !smallest || !median) return 0;
  const raw = 1 / smallest;
  const nearest = NAMED_RATES.reduce((best, rate) =>
    Math.abs(rate - raw) < Math.abs(best - raw) ? rate : best,
  );
  if (Math.abs(nearest - raw) / raw < RATE_TOLERANCE) return nearest;
  return roundTo(2 / (smallest + median), 2);
}

function opened(video: HTMLVideoElement, address: string): Promise<void> {
  const { promise, resolve, reject } = Promise.withResolvers<void>();
  video.onloadedmetadata = () => resolve();
  video.onerror = () => reject(new Error(`this video format can't be read here (${video.error?.code ?? 0})`));
  video.src = address;
  return withTimeout(promise, METADATA_LIMIT_MS, 'the video would not open');
}

/** When the first frames are shown, in seconds of the recording. */
async function watch(video: HTMLVideoElement): Promise<number[]> {
  const times: number[] = [];
  const { promise, resolve } = Promise.withResolvers<void>();
  const onFrame: VideoFrameRequestCallback = (_now, { mediaTime }) => {
    times.push(mediaTime);
    if (times.length >= FRAMES_WATCHED) resolve();
    else video.requestVideoFrameCallback(onFrame);
  };
  video.requestVideoFrameCallback(onFrame);
  const limit = setTimeout(resolve, WATCH_LIMIT_MS);
  video.play().catch(() => resolve());
  await promise;
  clearTimeout(limit);
  video.pause();
  return times;
}

/** The length is 0 for a recording that does not say. */
export async function probeVideo(address: string) {
  const video = document.createElement('video');
  Object.assign(video, { muted: true, preload: 'auto', playsInline: true });
  try {
    await opened(video, address);
    const { videoWidth: width, videoHeight: height, duration } = video;
    const fps = width > 0 ? await watch(video).then(frameRate, () => 0) : 0;
    const durationMs = Number.isFinite(duration) && duration > 0 ? Math.round(duration * 1000) : 0;
    return { width, height, durationMs, fps };
  } finally {
    video.removeAttribute('src');
    video.load();
  }
}
