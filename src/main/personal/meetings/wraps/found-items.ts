// What was found in a meeting, as a model that goes on from there is told it.
import { sum } from '../../../../shared/basics/numbers.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { SpeakerTurn } from '../speakers/turns.ts';
import { onOneMatter } from '../texts/compare.ts';
import { findSpan } from '../texts/find-span.ts';
import type { Extracted, ExtractedStatement, ExtractedTask, Quoted } from './extract.ts';

/** A talk that is longer is left out, save for so many lines before and after one in which something was found. */
const TRANSCRIPT_CHARS = 36_000;
const REACHES = [4, 2, 1, 0];

export interface FoundItem {
  found: Quoted;
  /** "task: Send the deck — Dana — by Friday (2026-10-09)" */
  text: string;
  kind: string;
  /** What it is about, alone. */
  matter: string;
}

function taskText({ title, owner, when, due }: ExtractedTask): string {
  const deadline = [when, due && `(${due})`].filter(Boolean).join(' ');
  return [title, owner && `— ${owner}`, deadline && `— ${deadline}`].filter(Boolean).join(' ');
}

/** In the order in which they were said. */
export function foundItems({ tasks, decisions, open, key, news }: Extracted): FoundItem[] {
  const statements = (kind: string, list: readonly ExtractedStatement[]) =>
    list.map((found) => ({
      found,
      text: `${kind}: ${found.text || `"${found.quote}"`}`,
      kind,
      matter: found.text,
    }));
  return [
    ...tasks.map((found) => ({ found, text: `task: ${taskText(found)}`, kind: 'task', matter: found.title })),
    ...statements('decision', decisions),
    ...statements('open question', open),
    ...statements('key point', key),
    ...statements('news', news),
  ].toSorted((one, other) => one.found.turn - other.found.turn);
}

const isShort = (lines: Iterable<MeetSegment>) =>
  sum([...lines].map(({ text }) => text.length)) <= TRANSCRIPT_CHARS;

/** What tells of the `marked` lines what they were about. */
function telling(lines: readonly MeetSegment[], marked: ReadonlySet<string>): ReadonlySet<MeetSegment> {
  let kept = new Set(lines);
  if (isShort(kept)) return kept;
  const places = lines.flatMap(({ id }, at) => (marked.has(id) ? at : []));
  for (const reach of REACHES) {
    kept = new Set(places.flatMap((at) => lines.slice(Math.max(0, at - reach), at + reach + 1)));
    if (isShort(kept)) break;
  }
  return kept;
}

/** Whether they are the same only the model can say, which easily passes over two that stand far apart. */
function alikeLine(items: readonly FoundItem[]): string[] {
  const pairs = items.flatMap((item, at) =>
    items.slice(0, at).flatMap(({ kind, matter }, before) => {
      const isAlike = kind === item.kind && onOneMatter(matter, item.matter);
      return isAlike ? `(${before + 1}) and (${at + 1})` : [];
    }),
  );
  return pairs.length > 0 ? ['', `These look alike: ${pairs.join(', ')}.`] : [];
}

/** The talk, with each item numbered below the line in which it was found. `items` are in the order of their numbers. */
export function foundInPlace(found: Extracted, turns: readonly SpeakerTurn[]) {
  const lines = turns.flatMap(({ segments }) => segments);
  const lineOf = ({ turn, quote }: Quoted) => {
    const said = turns[turn]?.segments ?? [];
    return findSpan(said, quote)?.segmentId ?? said[0]?.id ?? '';
  };
  const byLine = Map.groupBy(foundItems(found), (item) => lineOf(item.found));
  const kept = telling(lines, new Set(byLine.keys()));

  const items: FoundItem[] = [];
  const numbered = (lineId: string) =>
    (byLine.get(lineId) ?? []).map((item) => `  (${items.push(item)}) ${item.text}`);
  const text = numbered('');
  for (const line of lines)
    if (kept.has(line)) text.push(`${line.speaker}: ${line.text.trim()}`, ...numbered(line.id));
    else if (text.at(-1) !== '…') text.push('…');
  return { items, text: [...text, ...alikeLine(items)].join('\n') };
}
