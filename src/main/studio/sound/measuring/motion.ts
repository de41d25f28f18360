// Finds sudden movement in a video, which wants a sound.
import { asList, asNumber, asRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { deviation, mean, tenths } from '../../../../shared/audio/statistics.ts';
import { JOB_TIMEOUT_MS, runJob } from './windows.ts';

const SPEED = 4;
const WIDTH = 32;
const HEIGHT = 18;
const USUAL_SECONDS = 600;
const LEAST_GAP_SEC = 0.6;
const LEAST_STRENGTH = 2;
/** On top of the playing time, for a busy computer. */
const SLACK = 1.5;

export interface MotionSample {
  t: number;
  /** How much the picture has changed since the sample before. */
  m: number;
}

export interface MotionPeak {
  t: number;
  /** In standard deviations above what is usual. */
  strength: number;
}

const motionScript = (address: string, maxSeconds: number) => `(async () => {
  const video = document.createElement('video');
  try {
    Object.assign(video, { muted: true, playsInline: true, preload: 'auto', crossOrigin: 'anonymous' });
    await new Promise((resolve, reject) => {
      video.onloadedmetadata = resolve;
      video.onerror = () => reject(new Error("this video can't be read here"));
      setTimeout(() => reject(new Error('the video would not open')), 30000);
      video.src = ${JSON.stringify(address)};
    });
    const pen = new OffscreenCanvas(${WIDTH}, ${HEIGHT}).getContext('2d', { willReadFrequently: true });
    video.playbackRate = ${SPEED};
    const samples = [];
    let before;
    await new Promise((resolve) => {
      const look = (now, { mediaTime }) => {
        pen.drawImage(video, 0, 0, ${WIDTH}, ${HEIGHT});
        const { data } = pen.getImageData(0, 0, ${WIDTH}, ${HEIGHT});
        if (before) {
          let change = 0;
          for (let at = 0; at < data.length; at++) if (at % 4 < 3) change += Math.abs(data[at] - before[at]);
          const m = Math.round((change / ${WIDTH * HEIGHT * 3}) * 10) / 10;
          samples.push({ t: Math.round(mediaTime * 100) / 100, m });
        }
        before = data;
        if (mediaTime >= ${maxSeconds}) resolve();
        else video.requestVideoFrameCallback(look);
      };
      video.onended = resolve;
      video.onerror = resolve;
      video.requestVideoFrameCallback(look);
      video.play().catch(resolve);
    });
    return { value: samples };
  } catch (error) {
    return { error: error.message };
  } finally {
    video.onerror = null;
    video.pause();
    video.removeAttribute('src');
    video.load();
  }
})()`;

/** Plays the video up to a time, silently and at four times its speed. */
export async function probeMotion(
  video: string,
  maxSeconds = USUAL_SECONDS,
  signal?: AbortSignal,
): Promise<MotionSample[]> {
  const timeoutMs = JOB_TIMEOUT_MS + (maxSeconds / SPEED) * SLACK * SECOND_MS;
  const samples = await runJob(video, (address) => motionScript(address, maxSeconds), { signal, timeoutMs });
  return asList(samples)
    .map(asRecord)
    .map(({ t, m }) => ({ t: asNumber(t), m: asNumber(m) }));
}

export function motionPeaks(samples: readonly MotionSample[]): MotionPeak[] {
  if (samples.length < 5) return [];
  const changes = samples.map(({ m }) => m);
  const usual = mean(changes);
  const spread = deviation(changes, usual) || 1;
  const peaks: MotionPeak[] = [];
  for (const [at, { t, m }] of samples.entries()) {
    if (at < 2 || at > samples.length - 2) continue;
    const strength = (m - usual) / spread;
    const before = mean(changes.slice(at - 2, at));
    if (strength <= LEAST_STRENGTH || m <= 1.8 * before || m < (changes[at + 1] ?? 0)) continue;
    const last = peaks.at(-1);
    const peak = { t, strength: tenths(strength) };
    if (!last || t - last.t >= LEAST_GAP_SEC) peaks.push(peak);
    else if (strength > last.strength) peaks.splice(-1, 1, peak);
  }
  return peaks;
}
