// Writes a ledger as TASK.md: Markdown for a person or a model, with the rest of each record in a JSON comment.
import type {
  LedgerItem,
  LedgerQuestion,
  LongTask,
  SubJobRow,
} from '../../../../shared/agent/tasks/long-task.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { shortId } from '../../../agent/loop/channels.ts';
import { boxOf, verdictOf } from '../ledger/progress.ts';
import { oneLine } from '../ledger/words.ts';

export const HEADER_START = '<!-- dorvane:task ';

const TITLE_CHARS = 90;
const SUB_JOB_BOXES = { done: 'x', partial: '?', stopped: '?', active: ' ', interrupted: ' ' };

export function linesOf(text: string): string[] {
  return text.split(/\r\n?|\n/);
}

/** JSON that cannot end the comment that it stands in. */
function commentJson(data: UnknownRecord): string {
  return JSON.stringify(data).replaceAll('-->', '--\\u003e');
}

function listLine(text: string, data: UnknownRecord): string {
  return `- ${text} <!-- ${commentJson(data)} -->`;
}

function timeStamp(at: number): string {
  const date = new Date(at);
  return Number.isNaN(date.getTime()) ? '-' : `${date.toISOString().slice(0, 16).replace('T', ' ')} UTC`;
}

function itemLines(item: LedgerItem): string[] {
  const { key, status, startedAt, doneAt, child } = item;
  const verdict = verdictOf(item);
  const note = oneLine(item.note ?? '');
  const noteOnLine = verdict === 'skipped' || verdict === 'failed';
  const warning = verdict === 'unverified' ? ' — NOT VERIFIED' : '';
  const suffix = noteOnLine ? ` — ${verdict}${note && `: ${note}`}` : warning;
  const data = {
    k: key,
    s: status,
    t0: startedAt || undefined,
    t1: doneAt || undefined,
    c: child || undefined,
  };
  return [
    listLine(`[${boxOf(item)}] ${oneLine(item.text)}${suffix}`, data),
    ...item.proof.map((line) => `  - evidence: ${oneLine(line)}`),
    ...(note && !noteOnLine ? [`  - note: ${note}`] : []),
  ];
}

function questionLines({ at, text, answer, answeredAt }: LedgerQuestion): string[] {
  if (!answer) return [listLine(`[ ] ${oneLine(text)}`, { at })];
  return [listLine(`[x] ${oneLine(text)}`, { at, aa: answeredAt }), `  - answer: ${oneLine(answer)}`];
}

function subJobLine({ id, title, status, verified, total, item }: SubJobRow): string {
  const text = `[${SUB_JOB_BOXES[status]}] ${oneLine(title)} — ${verified}/${total} verified`;
  return listLine(text, { id, s: status, v: verified, n: total, i: item });
}

function logLines({ checkpoints, selfChecks }: LongTask): string[] {
  const entries = [
    ...checkpoints.map(({ at, run, done, total, note }) => ({
      text: `run ${shortId(run)}: ${done}/${total}${note && ` — ${oneLine(note)}`}`,
      data: { cp: 1, at, run, d: done, n: total },
    })),
    ...selfChecks.map(({ at, turn, verdict, done }) => ({
      text: `self-check turn ${turn}: ${verdict}`,
      data: { sc: 1, at, turn, verdict, d: done },
    })),
  ];
  return entries
    .sort((first, second) => first.data.at - second.data.at)
    .map(({ text, data }) => listLine(`${timeStamp(data.at)} — ${text}`, data));
}

/** Without lines and without `whenEmpty`, the section is left out. */
function section(name: string, lines: string[], whenEmpty?: string): string[] {
  if (lines.length > 0) return [`## ${name}`, ...lines, ''];
  return whenEmpty ? [`## ${name}`, whenEmpty, ''] : [];
}

export function renderTaskMd(ledger: LongTask): string {
  const { id, status, life, parent, createdAt, updatedAt, runs, turnsUsed, workingMs, lastCheckAt } = ledger;
  const header = {
    v: 2,
    id,
    status,
    life,
    parent,
    createdAt,
    updatedAt,
    runs,
    turnsUsed,
    workingMs,
    lastCheckAt,
  };
  const goal = linesOf(ledger.task);
  const title = cutText(oneLine(goal.find((line) => line.trim()) ?? ''), TITLE_CHARS);
  const decisions = ledger.decisions.map(({ at, text }) =>
    listLine(`${timeStamp(at)} — ${oneLine(text)}`, { at }),
  );
  // The blank in front keeps a line of the report from opening a section.
  const report = ledger.report ? linesOf(ledger.report).map((line) => line.replace(/^#/, ' #')) : [];
  return [
    `# TASK: ${title || '(no goal)'}`,
    `${HEADER_START}${commentJson(header)} -->`,
    '',
    ...section(
      'Goal',
      goal.map((line) => (line ? `> ${line}` : '>')),
    ),
    ...section('Plan', ledger.items.flatMap(itemLines), '_No plan yet._'),
    ...section('Decisions', decisions, '_None yet._'),
    ...section('Open questions', ledger.questions.flatMap(questionLines), '_None._'),
    ...section('Sub-jobs', ledger.children.map(subJobLine)),
    ...section('Log', logLines(ledger), '_Nothing yet._'),
    ...section('Report', report),
  ].join('\n');
}
