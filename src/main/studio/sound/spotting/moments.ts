// Decides which moments of a video deserve a sound. Most cuts stay silent.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { DENSITY } from '../rules/mixing.ts';
import type { MomentKind } from '../rules/moments.ts';
import { type SoundTimeline, speakingAt } from './timeline.ts';

export interface SpottedMoment {
  t: number;
  kind: MomentKind;
  reason: string;
  /** Where there is no room for all, the higher ones stay. */
  priority: number;
}

const BESIDE_CUT_SEC = 0.35;
const BETWEEN_KEY_WORDS_SEC = 12;
const SHORTEST_WITH_EXIT_SEC = 1.2;
const BEFORE_END_SEC = 0.3;
const MOTION = { least: 3, impact: 4.5 } as const;

const CLOSING = /end|logo|outro/;
const NUMBER = /^\d[\d.,]*%?$/;
const KEY_WORDS = wordSet(`never always biggest best worst first only secret free now million billion zero
  حصري أبدا مجانا أول أكبر`);

function graphicMoments({ overlays, durationSec }: SoundTimeline): SpottedMoment[] {
  return overlays.flatMap(({ t, end, kind }): SpottedMoment[] => {
    // One that stays in its corner from the start never appears.
    if (kind === 'logo' && t === 0) return [];
    if (CLOSING.test(kind)) return [{ t, kind: 'logo', reason: 'the end card appears', priority: 9 }];
    const name = kind.replaceAll('_', ' ');
    const appears: SpottedMoment = { t, kind: 'text-in', reason: `a ${name} appears`, priority: 7 };
    const leaves = end - t > SHORTEST_WITH_EXIT_SEC && end < durationSec - BEFORE_END_SEC;
    return leaves
      ? [appears, { t: end, kind: 'text-out', reason: 'the graphic leaves', priority: 2 }]
      : [appears];
  });
}

function cutMoments(timeline: SoundTimeline): SpottedMoment[] {
  return timeline.cuts.flatMap((t): SpottedMoment[] => {
    const sides = [t - BESIDE_CUT_SEC, t + BESIDE_CUT_SEC].filter((side) => speakingAt(timeline, side, 0));
    if (sides.length === 2) return [];
    if (sides.length === 0)
      return [{ t, kind: 'transition', reason: 'a cut between thoughts, in a pause', priority: 6 }];
    return [{ t, kind: 'cut', reason: 'a cut at the end of a sentence', priority: 3 }];
  });
}

function wordMoments({ words }: SoundTimeline): SpottedMoment[] {
  const moments: SpottedMoment[] = [];
  for (const { t, text } of words) {
    const word = text.replace(/[^\p{L}\p{N}.,%]/gu, '');
    const isKey = NUMBER.test(word) || KEY_WORDS.has(word.toLowerCase());
    if (!isKey || t - (moments.at(-1)?.t ?? -Infinity) <= BETWEEN_KEY_WORDS_SEC) continue;
    moments.push({ t, kind: 'emphasis', reason: `the word "${word}"`, priority: 4 });
  }
  return moments;
}

function motionMoments({ motion = [] }: SoundTimeline): SpottedMoment[] {
  const reason = 'sudden movement in the picture';
  return motion
    .filter(({ strength }) => strength >= MOTION.least)
    .map(({ t, strength }) =>
      strength >= MOTION.impact
        ? { t, kind: 'impact', reason, priority: 8 }
        : { t, kind: 'whoosh-by', reason, priority: 5 },
    );
}

const byTime = (moments: readonly SpottedMoment[]) => moments.toSorted((first, second) => first.t - second.t);

export function findMoments(timeline: SoundTimeline): SpottedMoment[] {
  return byTime([graphicMoments, cutMoments, wordMoments, motionMoments].flatMap((find) => find(timeline)));
}

/** Keeps the most important ones, as many as the video bears. */
export function thin(moments: readonly SpottedMoment[]): SpottedMoment[] {
  const kept: SpottedMoment[] = [];
  for (const moment of byTime(moments).toSorted((first, second) => second.priority - first.priority)) {
    const distances = kept.map(({ t }) => Math.abs(t - moment.t));
    const isTooClose = distances.some((distance) => distance * 1000 < DENSITY.minGapMs);
    const isFull = distances.filter((distance) => distance < 5).length >= DENSITY.maxPer10s;
    if (!isTooClose && !isFull) kept.push(moment);
  }
  return byTime(kept);
}
