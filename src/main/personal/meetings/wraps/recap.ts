// The draft of the e-mail that recaps a meeting. The model sees what was found in it, never the transcript.
import { asRecord, asTrimmed } from '../../../../shared/basics/records.ts';
import type { Wrap, WrapRecap } from '../../../../shared/meetings/wrap.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { meetingDate } from './meeting-date.ts';
import { isInArabic } from './meeting-language.ts';
import { signed } from './sender.ts';
import { openTasks, taskLine } from './task-lines.ts';
import type { AskJson } from './write-up-questions.ts';

const BRIEF = serverPrompt('meet-recap', 1);
const ANSWER_TOKENS = 3000;

/** Of a meeting without decisions the key points, as they were said where nobody put them in other words. */
function pointsOf({ decisions = [], highlights, segments }: Wrap, toKnow: readonly string[]): string[] {
  if (decisions.length > 0) return decisions.map(({ text }) => text);
  if (toKnow.length > 0) return [...toKnow];
  const texts = new Map(segments.map(({ id, text }) => [id, text]));
  return highlights
    .filter(({ type }) => type === 'key')
    .map(({ segmentId, charStart, charEnd }) => (texts.get(segmentId) ?? '').slice(charStart, charEnd))
    .filter(Boolean);
}

const bullets = (lines: readonly string[]) => lines.map((line) => `- ${line}`);

/** Null when there is nothing to recap, and when the model wrote none. `toKnow` is what else matters to everybody. */
export async function draftRecap(
  wrap: Wrap,
  toKnow: readonly string[],
  ask: AskJson,
): Promise<WrapRecap | null> {
  const points = pointsOf(wrap, toKnow);
  const further = wrap.decisions?.length ? toKnow : [];
  const tasks = openTasks(wrap).map(taskLine);
  if (points.length + tasks.length === 0) return null;
  const open = (wrap.openQuestions ?? []).map(({ text }) => text);
  const found = [
    `Meeting: ${wrap.title}`,
    `Date: ${meetingDate(wrap)}`,
    `Today: ${new Date().toDateString()}`,
    `From: ${wrap.participants.find(({ source }) => source === 'mic')?.name ?? 'You'}`,
    `People: ${wrap.participants.map(({ name }) => name).join(', ')}`,
    '',
    'Decisions:',
    ...bullets(points),
    '',
    'Tasks:',
    ...bullets(tasks),
    ...(open.length > 0 ? ['', 'Still open:', ...bullets(open)] : []),
    ...(further.length > 0 ? ['', 'Good to know:', ...bullets(further)] : []),
  ];
  const options = { label: 'recap', maxTokens: ANSWER_TOKENS };
  const answer = asRecord(await ask(BRIEF, found.join('\n'), options));
  const body = asTrimmed(answer.body);
  if (!body) return null;
  const subject = asTrimmed(answer.subject) || `${isInArabic([body]) ? 'خلاصة' : 'Recap'} — ${wrap.title}`;
  return { subject, body: signed(body, wrap), to: [] };
}
