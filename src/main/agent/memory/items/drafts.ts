// Facts found in a text, on their way to becoming review items.
import type { MemoryGroup } from '../../../../shared/memory/items.ts';
import type { SensitiveCategory } from '../../../../shared/memory/sensitive.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import { classify } from '../text/classify.ts';
import { oneLine } from '../text/measures.ts';

export const TYPED_CONFIDENCE = 1;
const MIN_CHARS = 3;

export interface MemoryDraft {
  group: MemoryGroup;
  text: string;
  /** From 0 to 1. */
  confidence: number;
  sensitive: SensitiveCategory | null;
}

/** A line that holds a credential. */
export interface DroppedLine {
  text: string;
  /** The kind, such as "a password". */
  reason: string;
}

export interface ParsedFacts {
  items: MemoryDraft[];
  dropped: DroppedLine[];
}

/** The first rule that finds something decides. */
const GROUP_WORDS: readonly (readonly [MemoryGroup, RegExp])[] = [
  ['people', wholeWords('calls?|meets?|works? with|manager|colleague|cto|ceo|founder|assistant|teammate')],
  ['routines', wholeWords('every|each|weekly|daily|monday|morning|routine|schedule')],
  ['sites', /\b(?:uses?|account|logs? in|site|app|tool|dashboard)\b|\w\.(?:com|co|io)(?!\w)/i],
  ['phrases', wholeWords('means?|refers to|shorthand|calls it|by .* they mean')],
  ['preferences', wholeWords('prefers?|likes?|dislikes?|always|never|format|tone|style')],
  ['projects', wholeWords('project|building|launch|relaunch|shipping|working on')],
  ['vocabulary', wholeWords('spells?|spelling|pronounce|abbreviat\\w*|acronym|jargon|term')],
];

export function guessGroup(text: string): MemoryGroup {
  return GROUP_WORDS.find(([, words]) => words.test(text))?.[0] ?? 'you';
}

/** Gathers the drafts of one text. */
export class DraftCollector implements ParsedFacts {
  readonly items: MemoryDraft[] = [];
  readonly dropped: DroppedLine[] = [];
  readonly #limit: number;
  readonly #seen = new Set<string>();

  constructor(limit = Infinity) {
    this.#limit = limit;
  }

  add(group: MemoryGroup, text: string, confidence: number): void {
    const line = oneLine(text);
    if (line.length < MIN_CHARS) return;
    // Asked of the whole line, since a cut could leave half a credential.
    const { drop, dropped, sensitive } = classify(oneLine(text, Infinity));
    if (drop) return void this.dropped.push({ text: line, reason: dropped ?? 'a credential' });
    const key = `${group}:${line.toLowerCase()}`;
    if (this.#seen.has(key)) return;
    this.#seen.add(key);
    if (this.items.length < this.#limit) this.items.push({ group, text: line, confidence, sensitive });
  }
}

/** One fact that the user typed. Neither a draft nor a dropped line when there was nothing in it. */
export function factDraft(
  text: string,
  group: MemoryGroup | null | undefined,
): { draft: MemoryDraft | null; dropped: DroppedLine | null } {
  const found = new DraftCollector();
  found.add(group ?? guessGroup(text), text, TYPED_CONFIDENCE);
  return { draft: found.items[0] ?? null, dropped: found.dropped[0] ?? null };
}
