// Captions as editors import them: no two overlap, and none is too short to be placed.
import { toSrt, toVtt } from '../../../../shared/video/footage/caption-files.ts';
import type { TimelineCaption } from '../timeline/neutral-timeline.ts';

const SHORTEST_MS = 40;
/** A short cue this soon after another is written with it. */
const JOINED_WITHIN_MS = 200;

function tidy({ startMs, endMs, text }: TimelineCaption): TimelineCaption {
  const lines = text
    .replaceAll('-->', '→')
    .split(/\r\n|\r|\n/)
    .map((line) => line.replace(/\s+/g, ' ').trim())
    .filter(Boolean);
  return { startMs: Math.max(0, Math.round(startMs)), endMs: Math.round(endMs), text: lines.join('\n') };
}

export function cleanCues(cues: readonly TimelineCaption[]): TimelineCaption[] {
  const sorted = cues
    .map(tidy)
    .filter(({ startMs, endMs, text }) => text !== '' && endMs > startMs)
    .toSorted((one, other) => one.startMs - other.startMs);
  const clean: TimelineCaption[] = [];
  for (const [at, cue] of sorted.entries()) {
    const next = sorted[at + 1]?.startMs ?? Infinity;
    const endMs = Math.min(cue.endMs, next);
    if (endMs - cue.startMs >= SHORTEST_MS) {
      clean.push({ ...cue, endMs });
      continue;
    }
    const before = clean.at(-1);
    if (before && cue.startMs - before.endMs < JOINED_WITHIN_MS) before.text += ` ${cue.text}`;
    else clean.push({ ...cue, endMs: Math.max(cue.startMs + 1, Math.min(next, cue.startMs + SHORTEST_MS)) });
  }
  return clean;
}

export function srtFile(cues: readonly TimelineCaption[]): string {
  return toSrt(cleanCues(cues)).replaceAll('\n', '\r\n');
}

export function vttFile(cues: readonly TimelineCaption[], lang: string): string {
  return toVtt(cleanCues(cues), lang);
}
