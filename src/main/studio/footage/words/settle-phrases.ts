// Finds where each sentence and each filler is heard. A recogniser times whole sentences, and only roughly. People pause
// between them and around an "um", so each gets the voice between two pauses: those near to its rough times with which
// everything is said about equally fast.
import { clamp, upperMedian } from '../../../../shared/basics/numbers.ts';
import { type Envelope, eachRun, voicedMask } from './envelope.ts';

/** A sentence, a filler in it, or what it says before or after one. */
export interface Phrase {
  start: Edge;
  end: Edge;
  /** About how long it takes to say, beside others. */
  weight: number;
  /** An "um", which lasts as long as somebody thinks. Other fillers are said like any word. */
  isDrawnOut: boolean;
}

interface Edge {
  /** Rough, too. */
  ms: number;
  /** By the recogniser. Others are reckoned. */
  isTold: boolean;
}

export interface SettledPhrase {
  start: number;
  end: number;
  /** A pause parts it from what is said before it and after it. */
  isApart: boolean;
}

/** Where one phrase may end and another begin. */
interface Gap {
  start: number;
  end: number;
  /** How much voice is heard before it. */
  voiced: number;
  isPause: boolean;
}

/** A shorter dip belongs to the sounds of a word. */
const LEAST_PAUSE_MS = 20;
/** Shorter ones are less likely to part two phrases. */
const USUAL_PAUSE_MS = 300;
/** How far from its rough time a phrase may begin or end. */
const REACH_MS = { told: 900, reckoned: 2500 };
/** How far off the recogniser's times are as a rule. */
const ROUGH_MS = 250;
const USUAL_FILLER_MS = 400;
/** Some are twice as long, or half. */
const FILLER_SPREAD = 0.5;
const SPEED_SPREAD_MS = 80;
/** A voice between two sentences that belongs to neither, such as a cough. */
const STRAY_MS = 150;
/** An "um" that the recogniser has left out speaks against it no more than this, up to so long a one. */
const [UNWRITTEN, LONGEST_UNWRITTEN_MS] = [1, 1000];
/** What speaks against parting two phrases where no pause is heard. All else is measured against this. */
const NO_PAUSE = 3.5;

const squared = (number: number) => number * number;

function listen(envelope: Envelope) {
  const { hopMs } = envelope;
  const mask = voicedMask(envelope, undefined, LEAST_PAUSE_MS);
  const before = new Uint32Array(mask.length + 1);
  for (let hop = 0; hop < mask.length; hop++) before[hop + 1] = (before[hop] ?? 0) + (mask[hop] ?? 0);
  const voicedUntil = (ms: number) => (before[clamp(Math.round(ms / hopMs), 0, mask.length)] ?? 0) * hopMs;
  const pauses: Gap[] = [];
  eachRun(mask, (isVoiced, from, end) => {
    const start = from * hopMs;
    if (!isVoiced) pauses.push({ start, end: end * hopMs, voiced: voicedUntil(start), isPause: true });
  });
  return { pauses, voicedUntil };
}

function gapCost({ start, end, isPause }: Gap, { ms, isTold }: Edge): number {
  if (!isPause) return NO_PAUSE;
  const away = Math.max(0, start - ms, ms - end);
  const shortness = Math.max(0, Math.log(USUAL_PAUSE_MS / (end - start)));
  return shortness + (isTold ? squared(away / ROUGH_MS) : 0);
}

/** What speaks against a phrase that is heard for so long. */
function lengthCost({ weight, isDrawnOut }: Phrase, voiced: number, speed: number): number {
  if (voiced <= 0) return Infinity;
  if (isDrawnOut) return squared(Math.log(voiced / USUAL_FILLER_MS) / FILLER_SPREAD);
  const usual = weight * speed;
  return squared(voiced - usual) / (SPEED_SPREAD_MS * (usual + SPEED_SPREAD_MS));
}

/** What speaks against a voice between two sentences that belongs to neither. */
const strayCost = (voiced: number) =>
  Math.min(squared(voiced / STRAY_MS), voiced > LONGEST_UNWRITTEN_MS ? Infinity : UNWRITTEN);

/** The best way to a gap. */
interface Step {
  gap: Gap;
  cost: number;
  before?: Step;
}

/** The phrases are in the order in which they are said. */
export async function settlePhrases(
  phrases: readonly Phrase[],
  envelope: Envelope,
  pace: () => Promise<void> | undefined,
): Promise<SettledPhrase[]> {
  const { pauses, voicedUntil } = listen(envelope);
  const speeds = phrases.flatMap(({ start, end, weight, isDrawnOut }) =>
    isDrawnOut ? [] : [(voicedUntil(end.ms) - voicedUntil(start.ms)) / weight],
  );
  const speed = upperMedian(speeds);

  let next = 0;
  const gapsNear = ({ ms, isTold }: Edge): Gap[] => {
    const reach = isTold ? REACH_MS.told : REACH_MS.reckoned;
    // No later edge looks further back.
    while ((pauses[next]?.end ?? Infinity) < ms - REACH_MS.reckoned) next++;
    const gaps: Gap[] = [{ start: ms, end: ms, voiced: voicedUntil(ms), isPause: false }];
    for (let at = next; (pauses[at]?.start ?? Infinity) <= ms + reach; at++) {
      const pause = pauses[at];
      if (pause && pause.end >= ms - reach) gaps.push(pause);
    }
    return gaps;
  };
  const advance = (steps: readonly Step[], edge: Edge, costOf: (voiced: number) => number): Step[] =>
    gapsNear(edge).flatMap((gap) => {
      let [least, best] = [Infinity, steps[0]];
      for (const before of steps) {
        if (before.gap.start > gap.start) continue;
        const cost = before.cost + costOf(gap.voiced - before.gap.voiced);
        if (cost < least) [least, best] = [cost, before];
      }
      return least < Infinity ? [{ gap, cost: least + gapCost(gap, edge), before: best }] : [];
    });

  let steps: Step[] = [];
  for (const phrase of phrases) {
    const { start, end } = phrase;
    if (steps.length === 0) steps = gapsNear(start).map((gap) => ({ gap, cost: gapCost(gap, start) }));
    else if (start.isTold) steps = advance(steps, start, strayCost);
    steps = advance(steps, end, (voiced) => lengthCost(phrase, voiced, speed));
    await pace();
  }

  let last: Step | undefined = steps.toSorted((one, other) => one.cost - other.cost)[0];
  const settled: SettledPhrase[] = [];
  for (const { start } of phrases.toReversed()) {
    const first = last?.before;
    if (!last || !first)
      return phrases.map((phrase) => ({ start: phrase.start.ms, end: phrase.end.ms, isApart: false }));
    const isFirst = first.gap.voiced === 0;
    const isApart = (first.gap.isPause || isFirst) && last.gap.isPause;
    settled.push({ start: first.gap.end, end: last.gap.start, isApart });
    last = start.isTold ? first.before : first;
  }
  return settled.reverse();
}
