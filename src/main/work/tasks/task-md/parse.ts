// Reads TASK.md back into a ledger. Only the header is essential; any other line is read as far as it can be.
import {
  DRIFT_VERDICTS,
  ITEM_STATUSES,
  type ItemStatus,
  LEDGER_STATUSES,
  type LedgerItem,
  type LedgerQuestion,
  type LongTask,
  type SubJobRow,
} from '../../../../shared/agent/tasks/long-task.ts';
import {
  asNumber,
  asRecord,
  asString,
  asStrings,
  oneOf,
  parseJson,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { keyOf } from '../ledger/words.ts';
import { HEADER_START, linesOf } from './render.ts';

const LIST_LINE = /^- (?<box>\[.\] )?(?<rest>.*)$/s;
const DATA_COMMENT = /<!-- (\{.*\}) -->\s*$/s;
const DETAIL_LINE = /^\s+- (?<label>evidence|note|answer): (?<text>.*)$/s;
const TIME_STAMP = /^\S+ \S+ UTC — /;
const SUB_JOB_COUNTS = / — \d+\/\d+ verified$/;
const CHECKPOINT_NOTE = /: \d+\/\d+ — (.*)$/s;

const BOX_STATUSES: Record<string, ItemStatus> = {
  x: 'done',
  '?': 'done',
  '>': 'active',
  '-': 'skipped',
  '!': 'failed',
};
/** A suffix that does not fit the item's status is part of its text. */
const SUFFIXES: Partial<Record<ItemStatus, RegExp>> = {
  done: / — NOT VERIFIED$/,
  skipped: / — skipped(?:: (.*))?$/s,
  failed: / — failed(?:: (.*))?$/s,
};

/** A list line, with the indented lines under it. */
interface Entry {
  /** What stands in its check box, when it has one. */
  box?: string;
  text: string;
  data: UnknownRecord;
  details: { label: string; text: string }[];
}

function sectionsOf(lines: readonly string[]): Map<string, string[]> {
  const sections = new Map<string, string[]>();
  let current: string[] = [];
  for (const line of lines) {
    if (line.startsWith('## ')) {
      current = [];
      sections.set(line.slice(3).trim().toLowerCase(), current);
    } else {
      current.push(line);
    }
  }
  return sections;
}

function entriesOf(lines: readonly string[] = []): Entry[] {
  const entries: Entry[] = [];
  for (const line of lines) {
    const { label, text = '' } = DETAIL_LINE.exec(line)?.groups ?? {};
    if (label) entries.at(-1)?.details.push({ label, text: text.trim() });
    const { box, rest } = LIST_LINE.exec(line)?.groups ?? {};
    if (rest === undefined) continue;
    const comment = DATA_COMMENT.exec(rest);
    const data = asRecord(parseJson(comment?.[1] ?? ''));
    entries.push({ box: box?.[1], text: rest.slice(0, comment?.index).trim(), data, details: [] });
  }
  return entries;
}

function detailsOf({ details }: Entry, label: string): string[] {
  return details.flatMap((detail) => (detail.label === label ? detail.text : []));
}

function readItem(entry: Entry): LedgerItem {
  const { box = '', data } = entry;
  const status = oneOf(data.s, ITEM_STATUSES, BOX_STATUSES[box] ?? 'pending');
  const suffix = SUFFIXES[status]?.exec(entry.text);
  const text = entry.text.slice(0, suffix?.index);
  const note = detailsOf(entry, 'note').at(-1) ?? suffix?.[1];
  const [startedAt, doneAt, child] = [asNumber(data.t0), asNumber(data.t1), asString(data.c)];
  return {
    key: asString(data.k) || keyOf(text),
    text,
    status,
    proof: detailsOf(entry, 'evidence'),
    ...(note && { note }),
    ...(startedAt > 0 && { startedAt }),
    ...(doneAt > 0 && { doneAt }),
    ...(child && { child }),
  };
}

function readQuestion(entry: Entry): LedgerQuestion {
  const answer = detailsOf(entry, 'answer').at(-1);
  const answeredAt = asNumber(entry.data.aa);
  return {
    at: asNumber(entry.data.at),
    text: entry.text,
    ...(answer && { answer }),
    ...(answeredAt > 0 && { answeredAt }),
  };
}

function readSubJob({ text, data }: Entry): SubJobRow {
  const item = asString(data.i);
  return {
    id: asString(data.id),
    title: text.replace(SUB_JOB_COUNTS, ''),
    status: oneOf(data.s, LEDGER_STATUSES, 'active'),
    verified: asNumber(data.v),
    total: asNumber(data.n),
    ...(item && { item }),
  };
}

function readLog(entries: readonly Entry[]): Pick<LongTask, 'checkpoints' | 'selfChecks'> {
  return {
    checkpoints: entries
      .filter(({ data }) => data.cp)
      .map(({ text, data }) => ({
        at: asNumber(data.at),
        run: asString(data.run),
        done: asNumber(data.d),
        total: asNumber(data.n),
        note: CHECKPOINT_NOTE.exec(text)?.[1] ?? '',
      })),
    selfChecks: entries
      .filter(({ data }) => data.sc && !data.cp)
      .map(({ data }) => ({
        at: asNumber(data.at),
        turn: asNumber(data.turn),
        verdict: oneOf(data.verdict, DRIFT_VERDICTS, 'on-track'),
        done: asNumber(data.d),
      })),
  };
}

function readReport(lines: readonly string[]): string {
  const end = lines.findLastIndex((line) => line.trim()) + 1;
  return lines
    .slice(0, end)
    .map((line) => line.replace(/^ #/, '#'))
    .join('\n');
}

/** Null when the text has no usable header. */
export function parseTaskMd(document: string): LongTask | null {
  const lines = linesOf(document.replace(/^\uFEFF/, ''));
  const headerLine = lines.find((line) => line.startsWith(HEADER_START)) ?? '';
  const header = asRecord(parseJson(headerLine.slice(HEADER_START.length).replace(/-->\s*$/, '')));
  const id = asString(header.id);
  if (!id) return null;

  const now = Date.now();
  const sections = sectionsOf(lines);
  const boxed = (name: string) => entriesOf(sections.get(name)).filter(({ box }) => box);
  const goal = sections.get('goal')?.filter((line) => line.startsWith('>')) ?? [];
  const report = sections.get('report');
  return {
    version: 2,
    id,
    task: goal.map((line) => line.replace(/^> ?/, '')).join('\n'),
    life: asString(header.life) || null,
    parent: asString(header.parent) || null,
    createdAt: asNumber(header.createdAt, now),
    updatedAt: asNumber(header.updatedAt, now),
    // A damaged ledger is neither finished nor running, so it can still be carried on.
    status: oneOf(header.status, LEDGER_STATUSES, 'interrupted'),
    runs: Array.isArray(header.runs) ? asStrings(header.runs) : [id],
    items: boxed('plan').map(readItem),
    decisions: entriesOf(sections.get('decisions'))
      .map(({ text, data }) => ({ at: asNumber(data.at), text: text.replace(TIME_STAMP, '') }))
      .filter(({ text }) => text),
    questions: boxed('open questions').map(readQuestion),
    children: boxed('sub-jobs')
      .map(readSubJob)
      .filter((row) => row.id),
    ...readLog(entriesOf(sections.get('log'))),
    lastCheckTurn: 0,
    lastCheckAt: asNumber(header.lastCheckAt, now),
    turnsUsed: asNumber(header.turnsUsed),
    workingMs: asNumber(header.workingMs),
    ...(report && { report: readReport(report) }),
  };
}
