// What was found in a meeting, as a model that goes on from there is told it.
import { sum } from '../../../../shared/basics/numbers.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { SpeakerTurn } from '../speakers/turns.ts';
import { findSpan } from '../texts/find-span.ts';
import type { Extracted, ExtractedStatement, ExtractedTask, Quoted } from './extract.ts';

/** So many lines before and after one in which something was found tell what it was about; fewer when they grow too long. */
const REACHES = [4, 2, 1];
const TRANSCRIPT_CHARS = 36_000;

export interface FoundItem {
  found: Quoted;
  /** "task: Send the deck — Dana — by Friday (2026-10-09)" */
  text: string;
}

function taskText({ title, owner, when, due }: ExtractedTask): string {
  const deadline = [when, due && `(${due})`].filter(Boolean).join(' ');
  return [title, owner && `— ${owner}`, deadline && `— ${deadline}`].filter(Boolean).join(' ');
}

/** In the order in which they were said. */
export function foundItems({ tasks, decisions, open, key, news }: Extracted): FoundItem[] {
  const statements = (kind: string, list: readonly ExtractedStatement[]) =>
    list.map((found) => ({ found, text: `${kind}: ${found.text || `"${found.quote}"`}` }));
  return [
    ...tasks.map((found) => ({ found, text: `task: ${taskText(found)}` })),
    ...statements('decision', decisions),
    ...statements('open question', open),
    ...statements('key point', key),
    ...statements('news', news),
  ].toSorted((one, other) => one.found.turn - other.found.turn);
}

/** The lines around those in `marked`, with "…" in place of the others. */
function linesAround(lines: readonly MeetSegment[], marked: ReadonlySet<string>, reach: number) {
  const places = lines.flatMap(({ id }, at) => (marked.has(id) ? at : []));
  const kept = new Set(places.flatMap((at) => lines.slice(Math.max(0, at - reach), at + reach + 1)));
  return { kept, chars: sum([...kept].map(({ text }) => text.length)) };
}

/**
 * The talk in which the items were found, each numbered below its line. `items` are in the order of their numbers.
 */
export function foundInPlace(found: Extracted, turns: readonly SpeakerTurn[]) {
  const lines = turns.flatMap(({ segments }) => segments);
  const lineOf = ({ turn, quote }: Quoted) => {
    const said = turns[turn]?.segments ?? [];
    return findSpan(said, quote)?.segmentId ?? said[0]?.id ?? '';
  };
  const byLine = Map.groupBy(foundItems(found), (item) => lineOf(item.found));
  const marked = new Set(byLine.keys());
  const around = REACHES.map((reach) => linesAround(lines, marked, reach));
  const { kept } = around.find(({ chars }) => chars <= TRANSCRIPT_CHARS) ?? linesAround(lines, marked, 0);

  const items: FoundItem[] = [];
  const numbered = (lineId: string) =>
    (byLine.get(lineId) ?? []).map((item) => `  (${items.push(item)}) ${item.text}`);
  const text = numbered('');
  for (const line of lines)
    if (kept.has(line)) text.push(`${line.speaker}: ${line.text.trim()}`, ...numbered(line.id));
    else if (text.at(-1) !== '…') text.push('…');
  return { items, text: text.join('\n') };
}
