// Cuts out the words around each broken seam for a model to repair, and splices the repairs back in.
import type { Seam } from './stitch.ts';

const HEAL_WINDOW_WORDS = 12;

export interface HealWindow {
  start: number;
  end: number;
  /** The indices of the pieces that begin inside it. */
  seams: number[];
  text: string;
  /** No later piece can change it, so it may be repaired now. */
  settled: boolean;
}

/** A repaired text, null to keep the window, or undefined while the repair is pending. */
export type RepairLookup = (window: HealWindow) => string | null | undefined;

export interface HealedText {
  text: string;
  /** False when the splicing stopped at a pending window. */
  complete: boolean;
  healed: number;
}

type Cut = Pick<Seam, 'index' | 'hardCut' | 'resolution' | 'at'>;

/** A window, as indices of words. `last` may lie past the text's end. */
interface WordSpan {
  first: number;
  last: number;
  seams: number[];
}

function brokenCuts(seams: readonly Cut[], textLength: number): { index: number; at: number }[] {
  return seams
    .flatMap(({ index, hardCut, resolution, at = 0 }) =>
      hardCut && resolution === 'unresolved' && at > 0 && at < textLength ? { index, at } : [],
    )
    .toSorted((first, second) => first.at - second.at);
}

/** Windows never overlap: a seam inside the previous one extends it. `words` is the count on each side of a seam. */
export function healWindows(
  text: string,
  seams: readonly Cut[],
  { words: reach = HEAL_WINDOW_WORDS, final = false } = {},
): HealWindow[] {
  const cuts = brokenCuts(seams, text.length);
  if (cuts.length === 0) return [];
  const words = Array.from(text.matchAll(/\S+/g), ({ 0: word, index }) => ({
    start: index,
    end: index + word.length,
  }));

  const spans: WordSpan[] = [];
  let word = 0;
  for (const { index, at } of cuts) {
    while ((words[word]?.start ?? Infinity) < at) word++;
    if (word === words.length) break;
    const previous = spans.at(-1);
    const last = word + reach - 1;
    if (previous && word <= previous.last) {
      previous.last = last;
      previous.seams.push(index);
    } else {
      spans.push({ first: Math.max(word - reach, previous ? previous.last + 1 : 0), last, seams: [index] });
    }
  }

  return spans.map((span) => {
    const start = words[span.first]?.start ?? 0;
    const end = words[span.last]?.end ?? text.trimEnd().length;
    return {
      start,
      end,
      seams: span.seams,
      text: text.slice(start, end),
      settled: final || span.last < words.length - 1,
    };
  });
}

/** With `stop`, the text ends in front of the first window whose repair is pending. */
export function applyHeals(
  text: string,
  windows: readonly HealWindow[],
  lookup: RepairLookup,
  stop = false,
): HealedText {
  let built = '';
  let copiedTo = 0;
  let healed = 0;
  for (const window of windows.toSorted((first, second) => first.start - second.start)) {
    built += text.slice(copiedTo, window.start);
    const repair = window.settled ? lookup(window) : undefined;
    if (repair === undefined && stop) return { text: built.trimEnd(), complete: false, healed };
    const replacement = repair?.trim() || window.text;
    if (replacement !== window.text) healed++;
    built += replacement;
    copiedTo = window.end;
  }
  return { text: built + text.slice(copiedTo), complete: true, healed };
}
