// Tells what is in a recording, in words and in stills.
import path from 'node:path';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { grabStills, type Still } from '../../media/frames/look-at-video.ts';
import { descriptionText } from '../describe/description-text.ts';
import type { FootageAskOptions } from '../describe/ask-footage.ts';
import { describeWithModel } from '../describe/model-description.ts';
import { type FootageCache, writeCache } from '../store/footage-cache.ts';

/** A chapter's first moment often shows the end of the last one. */
const INTO_CHAPTER_MS = 1500;
const BEFORE_END_MS = 100;

/** A model is asked only once for each recording, unless it did not answer. */
export async function describeText(cache: FootageCache, options: FootageAskOptions = {}): Promise<string> {
  const { segments, code } = cache;
  const model = cache.model ?? (await describeWithModel(segments, code, options));
  if (model && !cache.model) writeCache({ ...cache, model });
  return descriptionText(path.basename(cache.path), code, model);
}

function stillTimes({ code, durationMs }: FootageCache, count: number): number[] {
  const times = code.chapters.map(({ startMs }) => startMs + INTO_CHAPTER_MS);
  while (times.length < count) times.push(Math.round((durationMs * (times.length + 0.5)) / count));
  const held = times.map((ms) => clamp(ms, 0, Math.max(0, durationMs - BEFORE_END_MS)));
  return [...new Set(held)].sort((one, other) => one - other).slice(0, count);
}

export function describeStills(cache: FootageCache, count = 4): Promise<Still[]> {
  return grabStills(cache.path, stillTimes(cache, count));
}
