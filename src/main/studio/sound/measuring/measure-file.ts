// Measures a sound file on this computer.
import { stat } from 'node:fs/promises';
import { asNumber, asRecord, isFiniteNumber, isRecord } from '../../../../shared/basics/records.ts';
import { analyzePcm, type AnalysisFrames, DSP_RATE } from '../analysis/analyze-pcm.ts';
import { computeFeatures, type Features } from '../analysis/features.ts';
import { runJob } from './windows.ts';

/** Longer sounds are judged by their start. */
export const MAX_ANALYSE_SEC = 600;
const MAX_FILE_BYTES = 250 * 1024 * 1024;

const measureScript = (address: string) => `(async () => {
  const analyzePcm = ${analyzePcm.toString()};
  try {
    const answer = await fetch(${JSON.stringify(address)});
    if (!answer.ok) throw new Error('the file could not be read (' + answer.status + ')');
    const bytes = await answer.arrayBuffer();
    const decoder = new OfflineAudioContext(1, 1, ${DSP_RATE});
    const sound = await decoder.decodeAudioData(bytes).catch(() => {
      throw new Error("this audio format can't be read here");
    });
    const channels = [];
    for (let channel = 0; channel < Math.min(2, sound.numberOfChannels); channel++)
      channels.push(sound.getChannelData(channel));
    const frames = analyzePcm(channels, sound.sampleRate, ${MAX_ANALYSE_SEC});
    frames.channels = sound.numberOfChannels;
    return { value: { frames, duration: sound.duration } };
  } catch (error) {
    return { error: error.message };
  }
})()`;

const LISTS = ['rms', 'kms', 'peak', 'bands', 'centroid', 'flux', 'flat', 'voice', 'chroma'];
const NUMBERS = ['sampleRate', 'channels', 'hop', 'durationSec', 'stereoCorrelation', 'samplePeak'];

function isFrames(value: unknown): value is AnalysisFrames {
  return (
    isRecord(value) &&
    LISTS.every((name) => Array.isArray(value[name])) &&
    NUMBERS.every((name) => isFiniteNumber(value[name]))
  );
}

async function framesOf(
  file: string,
  signal?: AbortSignal,
): Promise<{ frames: AnalysisFrames; duration: number }> {
  const { size } = await stat(file);
  if (size > MAX_FILE_BYTES) throw new Error('this file is too large to measure');
  const { frames, duration } = asRecord(await runJob(file, measureScript, { signal }));
  if (!isFrames(frames)) throw new Error('it could not be measured');
  return { frames, duration: asNumber(duration) };
}

/** Rejects with a short reason for the user. */
export async function measureFile(file: string, signal?: AbortSignal): Promise<Features> {
  const { frames, duration } = await framesOf(file, signal);
  return computeFeatures(frames, duration);
}
