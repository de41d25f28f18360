// How meetings stand on the page of material: in a list, and each with what was said and settled in it.
import type { AskCitation } from '../../../../shared/ask/records.ts';
import { sum } from '../../../../shared/basics/numbers.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { selfIdOf, speakerLabel } from '../../../../shared/meetings/own-words.ts';
import type { Meeting } from '../../../../shared/meetings/records.ts';
import type { Wrap, WrapTask } from '../../../../shared/meetings/wrap.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import type { DateRange } from '../../index/question/date-range.ts';
import type { QuestionIntents } from '../../index/question/intents.ts';
import { formatDay, formatWhen } from '../../index/retrieval/describe.ts';
import { deadline } from '../../meetings/wraps/task-lines.ts';
import { citeKey, type MeetingPassage, momentCitation } from './meeting-passages.ts';
import type { PageWriter } from './page-writer.ts';

const LISTED = { first: 10, latest: 30 };
const MAX_LISTED = LISTED.first + LISTED.latest;
const SUMMARY_CHARS = 4000;
const THOUGHTS_CHARS = 3000;

export function startOf({ startedAt }: { startedAt: string }): number {
  return Date.parse(startedAt) || 0;
}

/** The meetings whose Wraps are given carry the key of their beginning. Gives the ids of those that are listed. */
export function writeList(
  page: PageWriter,
  meetings: readonly Meeting[],
  range: DateRange | null,
  wraps: readonly Wrap[] = [],
): string[] {
  const isCut = meetings.length > MAX_LISTED;
  const cut = isCut ? `, showing the first ${LISTED.first} and the latest ${LISTED.latest}` : '';
  const heading = range
    ? `Meetings ${range.label} (${meetings.length}):`
    : `All meetings (${meetings.length}${cut}):`;
  const shown = isCut ? [...meetings.slice(0, LISTED.first), ...meetings.slice(-LISTED.latest)] : meetings;

  page.push(heading);
  for (const meeting of shown) {
    const { id, title, durationSec, participantNames, taskCount } = meeting;
    const wrap = wraps.find(({ meetingId }) => meetingId === id);
    const first = wrap?.segments.find(({ text }) => text.trim());
    const minutes = Math.max(1, Math.round((durationSec * SECOND_MS) / MINUTE_MS));
    const line =
      `- id ${id} — "${title}" — ${formatWhen(startOf(meeting))} — ${minutes} min — ` +
      `with ${participantNames.join(', ') || 'nobody named'} — ${taskCount} task(s)`;
    if (wrap && first)
      page.cite(`${line} — opens at [${citeKey(id, first.start)}]`, momentCitation(wrap, first));
    else page.push(line);
  }
  if (meetings.length === 0) page.push('- none');
  page.push('');
  return shown.map(({ id }) => id);
}

interface Line {
  line: string;
  citation?: AskCitation;
}

export interface MeetingBlock {
  wrap: Wrap;
  lines: Line[];
}

/** What is told of a meeting. */
export interface Told {
  intents: QuestionIntents;
  /** It is the one meeting of the question, of which all is told. */
  isAskedAbout: boolean;
  /** All that was said in it. */
  passages: readonly MeetingPassage[];
  /** What is shown of that, among others. */
  chosen: ReadonlySet<MeetingPassage>;
}

/** A line with the key of the moment that it came from. */
function sourced(wrap: Wrap, line: string, segmentId: string | null): Line {
  const segment = wrap.segments.find(({ id }) => id === segmentId);
  if (!segment) return { line };
  const citation = momentCitation(wrap, segment);
  return { line: `${line} [${citation.key}]`, citation };
}

function taskLine(task: WrapTask): string {
  const { title, ownerName, mine } = task;
  return `- ${title} — ${ownerName}${mine ? ' (You)' : ''}${deadline(task)}`;
}

/** Each chosen passage stands between its neighbours. */
function transcriptLines(wrap: Wrap, { passages, chosen }: Told): Line[] {
  const isShown = (passage: MeetingPassage | undefined) => passage !== undefined && chosen.has(passage);
  const shown = passages.filter((passage, at) => [passages[at - 1], passage, passages[at + 1]].some(isShown));
  const selfId = selfIdOf(wrap);
  return shown.flatMap(({ segment, at }, place) => {
    const before = shown[place - 1];
    const citation = momentCitation(wrap, segment);
    const speaker = speakerLabel(segment, selfId);
    return [
      ...(before && before.at + 1 !== at ? [{ line: '…' }] : []),
      { line: `[${citation.key}] ${speaker}: ${segment.text.trim()}`, citation },
    ];
  });
}

function section(heading: string, lines: Line[]): Line[] {
  return lines.length > 0 ? [{ line: heading }, ...lines] : [];
}

function textSection(heading: string, text: string, maxChars: number): Line[] {
  const shown = cutText(text.trim(), maxChars);
  return section(heading, shown ? [{ line: shown }] : []);
}

export function blockOf(wrap: Wrap, told: Told): MeetingBlock {
  const { intents, isAskedAbout } = told;
  const { summary, thoughts, tasks, decisions = [], openQuestions = [] } = wrap;
  const taskLines = tasks
    .filter(({ status }) => status !== 'dismissed')
    .map((task) => sourced(wrap, taskLine(task), task.sourceSegmentId));
  const decisionLines = decisions.map(({ text, by, segmentId }) =>
    sourced(wrap, `- ${text}${by ? ` (${by})` : ''}`, segmentId),
  );
  const openLines = openQuestions.map(({ text, segmentId }) => sourced(wrap, `- ${text}`, segmentId));
  const summaryHeading = 'Summary (written after the meeting, not quotable):';
  const lines = [
    isAskedAbout || intents.tasks ? section('Tasks:', taskLines) : [],
    isAskedAbout || intents.decisions ? section('Decided:', decisionLines) : [],
    isAskedAbout ? section('Left open:', openLines) : [],
    isAskedAbout ? textSection(summaryHeading, summary?.markdown ?? '', SUMMARY_CHARS) : [],
    isAskedAbout ? textSection("The user's own notes:", thoughts ?? '', THOUGHTS_CHARS) : [],
    section('Transcript passages:', transcriptLines(wrap, told)),
  ].flat();
  return { wrap, lines };
}

function headingOf(wrap: Wrap): string {
  const names = wrap.participants.map(({ name }) => name).join(', ') || 'nobody named';
  return `## "${wrap.title}" — id ${wrap.meetingId} — ${formatDay(startOf(wrap))} — with ${names}`;
}

/** How many characters of the page it takes. */
export function sizeOf({ wrap, lines }: MeetingBlock): number {
  return sum([headingOf(wrap), ...lines.map(({ line }) => line), ''].map((line) => line.length + 1));
}

/** False when not even its heading fits. */
export function writeBlock(page: PageWriter, { wrap, lines }: MeetingBlock): boolean {
  if (!page.push(headingOf(wrap))) return false;
  for (const { line, citation } of lines)
    if (!(citation ? page.cite(line, citation) : page.push(line))) break;
  page.push('');
  return true;
}
