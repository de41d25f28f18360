// Cutting a recording, and putting back what was cut.
import { counted } from '../../../../shared/text/strings.ts';
import type { EDL, EdlCut, TranscriptWord } from '../../../../shared/video/footage/edl.ts';
import { bySourceAndTime, mergeCuts, playedPieces } from '../../../../shared/video/footage/pieces.ts';
import { exactStamp } from '../../media/transcript/clock.ts';
import type { Stretch } from '../request/edit-plan.ts';
import type { FootageWord } from '../words/align-words.ts';
import type { Envelope } from '../words/envelope.ts';
import { fillerCuts, type FoundCut, silenceCuts, type SilenceOptions, wordCuts } from '../words/find-cuts.ts';
import type { Span } from '../words/noises.ts';
import { isUnwritten } from '../words/unwritten-fillers.ts';
import { FIRST_SOURCE, wholeOf } from '../store/new-edl.ts';
import { type Edited, inSeconds, playedMs } from './operation.ts';

/** What stays around a word that is brought back. */
const RESTORED_MARGIN_MS = 20;
const LEAST_CUT_MS = 30;
const LEAST_TRIM_MS = 100;

/** Of many silences, these show what counted as one. */
const MOST_TOLD = 12;

const stretchText = (startMs: number, endMs: number) => `${exactStamp(startMs)}–${exactStamp(endMs)}`;

const firstSource = ({ sources }: EDL) => sources[0]?.id ?? FIRST_SOURCE;

const lengthOf = ({ sources }: EDL) => sources[0]?.durationMs ?? Infinity;

/** For a stretch that begins when the recording is over. */
const unchanged = (edl: EDL, durationMs: number): Edited => ({
  edl,
  did: `Nothing changed: the recording ends at ${exactStamp(durationMs)}`,
  isMissing: true,
});

/** "The last 5 seconds", said a second time, are those of the recording again. */
function alreadyCut(edl: EDL, startMs: number, endMs: number): Edited {
  const end = exactStamp(playedPieces(edl).at(-1)?.outMs ?? 0);
  return {
    edl,
    did: `Nothing changed: ${stretchText(startMs, endMs)} is cut already, and the edit ends at ${end} of the recording`,
  };
}

/** A silence or a filler belongs to the stretch that its middle is in. Without one, it is the whole recording. */
const isWithin = ({ startMs, endMs }: FoundCut, { fromMs, toMs }: Stretch) => {
  const middle = (startMs + endMs) / 2;
  return middle >= fromMs && middle < toMs;
};

const WHOLE: Stretch = { fromMs: 0, toMs: Infinity };

const isFound = ({ reason }: EdlCut) => reason === 'silence' || reason === 'filler';

/**
 * Cuts that are found by rule take the place of those found before. Pauses and fillers are merged apart from all
 * others, because they are found anew and put back by themselves.
 */
function addCuts(edl: EDL, found: readonly FoundCut[], reason: EdlCut['reason'], within = WHOLE): EDL {
  const sourceId = firstSource(edl);
  const isOlder = (cut: EdlCut) =>
    isFound(cut) && cut.sourceId === sourceId && cut.reason === reason && isWithin(cut, within);
  const kept = edl.cuts.filter((cut) => !isOlder(cut));
  const all = [...kept, ...found.map((cut) => ({ sourceId, ...cut, reason }))];
  const apart = Map.groupBy(all, (cut) => (isFound(cut) ? cut.reason : 'chosen'));
  const cuts = [...apart.values()].flatMap((own) => mergeCuts(own)).toSorted(bySourceAndTime);
  return { ...edl, cuts };
}

/** How much shorter the edit has become: "4.5s shorter". */
function shorter(before: EDL, after: EDL): string {
  return `${inSeconds(Math.max(0, playedMs(before) - playedMs(after)))} shorter`;
}

export function cutSilences(
  edl: EDL,
  envelope: Envelope,
  words: readonly FootageWord[],
  {
    within = WHOLE,
    shown = [],
    ...options
  }: Omit<SilenceOptions, 'durationMs'> & { within?: Stretch; shown?: readonly Readonly<Span>[] } = {},
): Edited {
  const durationMs = edl.sources[0]?.durationMs;
  const isShown = ({ startMs, endMs }: FoundCut) => shown.some(([from, to]) => startMs < to && endMs > from);
  const silent = silenceCuts(envelope, words, { ...options, durationMs }).filter((each) =>
    isWithin(each, within),
  );
  const found = silent.filter((each) => !isShown(each));
  const left = silent.filter(isShown).map(({ startMs, endMs }) => stretchText(startMs, endMs));
  const spared = left.length > 0 ? `. Left ${left.join(', ')}, where something is shown` : '';
  const cut = addCuts(edl, found, 'silence', within);
  const played = playedPieces(addCuts(edl, [], 'silence', within), 0);
  const gone = found.filter(({ startMs, endMs }) =>
    played.some(({ inMs, outMs }) => inMs < endMs && outMs > startMs),
  );
  if (gone.length === 0) return { edl: cut, did: `Found no silences long enough to cut${spared}` };
  const places = gone.slice(0, MOST_TOLD).map(({ startMs, endMs }) => stretchText(startMs, endMs));
  const others = gone.length > MOST_TOLD ? ' and others' : '';
  return {
    edl: cut,
    did: `Cut ${gone.length} silences (${shorter(edl, cut)}): ${places.join(', ')}${others}${spared}`,
  };
}

/** Those that an edit plays, of words in time order. */
export function heardWords<Word extends TranscriptWord>(edl: EDL, words: readonly Word[]): Word[] {
  const pieces = playedPieces(edl)
    .filter(({ sourceId }) => sourceId === firstSource(edl))
    .toSorted((one, other) => one.inMs - other.inMs);
  let next = 0;
  return words.filter(({ s, e }) => {
    const middle = (s + e) / 2;
    while ((pieces[next]?.outMs ?? Infinity) <= middle) next++;
    return (pieces[next]?.inMs ?? Infinity) <= middle;
  });
}

/** Where fillers are left, so that nobody takes them for gone. */
function stillHeard(words: readonly FootageWord[]): string {
  const places = words.map(({ w, s }) => `"${w.replace(/[^\p{L}\p{M}]+$/u, '')}" at ${exactStamp(s)}`);
  if (places.length === 0) return '';
  return `. Still heard, as no pause parts it from the words beside it: ${places.join(', ')}`;
}

/** Those that run into the words beside them were timed by `hearFillers`. */
export function cutFillers(edl: EDL, words: readonly FootageWord[], within = WHOLE): Edited {
  const found = fillerCuts(words).filter((each) => isWithin(each, within));
  const without = addCuts(edl, [], 'filler', within);
  const cut = addCuts(edl, found, 'filler', within);
  const fillers = words.filter(({ filler, s, e }) => filler && isWithin({ startMs: s, endMs: e }, within));
  const left = heardWords(cut, fillers);
  const stays = new Set(left);
  const gone = heardWords(without, fillers).filter((word) => !stays.has(word));
  if (gone.length === 0) {
    const others = stillHeard(left) || '. Some that the transcript lacks may still be heard';
    return { edl: cut, did: `Found no filler words to cut${others}` };
  }
  const unwritten = gone.filter(isUnwritten).map(({ s }) => exactStamp(s));
  const byTheirSound = unwritten.length > 0 ? `, by their sound alone those at ${unwritten.join(', ')}` : '';
  return {
    edl: cut,
    did: `Cut ${gone.length} filler words (${shorter(edl, cut)})${byTheirSound}${stillHeard(left)}`,
  };
}

export function cutWords(edl: EDL, words: readonly FootageWord[], indices: readonly number[]): Edited {
  const cut = addCuts(edl, wordCuts(words, indices), 'words');
  return { edl: cut, did: `Cut ${counted(indices.length, 'word')}` };
}

export function cutStretch(edl: EDL, startMs: number, endMs: number): Edited {
  const durationMs = lengthOf(edl);
  if (startMs >= durationMs) return unchanged(edl, durationMs);
  const chosen = { sourceId: firstSource(edl), startMs, endMs, reason: 'user' as const };
  const cut = { ...edl, cuts: [...edl.cuts, chosen] };
  if (playedMs(cut) === playedMs(edl)) return alreadyCut(edl, startMs, endMs);
  return { edl: cut, did: `Cut ${stretchText(startMs, endMs)}` };
}

export function restoreWords(edl: EDL, words: readonly FootageWord[], indices: readonly number[]): Edited {
  const sourceId = firstSource(edl);
  const chosen = new Set(indices);
  let { cuts } = edl;
  for (const { s, e } of words.filter(({ i }) => chosen.has(i)))
    cuts = cuts.flatMap((cut) => {
      if (cut.sourceId !== sourceId || cut.endMs <= s || cut.startMs >= e) return [cut];
      const pieces = [
        { ...cut, endMs: Math.min(cut.endMs, s - RESTORED_MARGIN_MS) },
        { ...cut, startMs: Math.max(cut.startMs, e + RESTORED_MARGIN_MS) },
      ];
      return pieces.filter(({ startMs, endMs }) => endMs - startMs > LEAST_CUT_MS);
    });
  return { edl: { ...edl, cuts }, did: `Brought back ${counted(indices.length, 'word')}` };
}

/** What is left of a cut when a stretch of it comes back. A silence and a filler come back whole. */
function leftOf(cut: EdlCut, within: Stretch): EdlCut[] {
  if (isFound(cut)) return isWithin(cut, within) ? [] : [cut];
  const { fromMs, toMs } = within;
  if (cut.endMs <= fromMs || cut.startMs >= toMs) return [cut];
  const pieces = [
    { ...cut, endMs: fromMs },
    { ...cut, startMs: toMs },
  ];
  return pieces.filter(({ startMs, endMs }) => endMs - startMs > LEAST_CUT_MS);
}

/** With no cut to undo, what was trimmed off comes back. A short keeps the stretches that it is made of. */
export function clearCuts(edl: EDL, reason?: EdlCut['reason'], within = WHOLE): Edited {
  const where =
    within === WHOLE ? '' : ` between ${exactStamp(within.fromMs)} and ${exactStamp(within.toMs)}`;
  const did = `Put the cut parts back${where}`;
  const cuts = edl.cuts.flatMap((cut) => (reason && cut.reason !== reason ? [cut] : leftOf(cut, within)));
  const isChanged = cuts.length !== edl.cuts.length || cuts.some((cut, at) => cut !== edl.cuts[at]);
  if (isChanged) return { edl: { ...edl, cuts }, did };
  const whole = { ...edl, ranges: edl.sources.map(wholeOf) };
  const isTrimmed = !reason && within === WHOLE && !edl.parent && playedMs(edl) < playedMs(whole);
  if (isTrimmed) return { edl: whole, did };
  return { edl, did: `There were no cuts to undo${where}` };
}

export function trim(edl: EDL, fromMs: number, toMs: number): Edited {
  const sourceId = firstSource(edl);
  const durationMs = lengthOf(edl);
  if (fromMs >= durationMs) return unchanged(edl, durationMs);
  const from = Math.max(0, fromMs);
  const to = Math.max(from + LEAST_TRIM_MS, Math.min(toMs, durationMs));
  const ranges = edl.ranges.flatMap((range) => {
    if (range.sourceId !== sourceId) return [range];
    const clipped = { ...range, inMs: Math.max(from, range.inMs), outMs: Math.min(to, range.outMs) };
    return clipped.outMs > clipped.inMs ? [clipped] : [];
  });
  const left = ranges.length > 0 ? ranges : [{ sourceId, inMs: from, outMs: to }];
  const trimmed = { ...edl, ranges: left };
  if (playedPieces(trimmed, 0).length === 0) return alreadyCut(edl, from, to);
  return { edl: trimmed, did: `Trimmed to ${inSeconds(to - from)}` };
}
