// JOB.md: a job's head as Markdown, and back. A line that cannot be read is skipped.
import { oneOf, parseJson } from '../../../../shared/basics/records.ts';
import { readBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { HOUR_MS } from '../../../../shared/basics/time.ts';
import { fillPlaceholders, readSaid, type Sayable } from '../../../../shared/language/said.ts';
import { BUDGET_KINDS } from '../../../../shared/jobs/budget.ts';
import { readTrigger } from '../../../../shared/jobs/trigger.ts';
import { JOB_STATUSES, MILESTONE_STATUSES } from '../../../../shared/jobs/views.ts';
import { type JobHead, type Milestone, newMilestone } from '../record/model.ts';
import { INSTRUCTION_CHARS, oneLine } from '../record/text.ts';
import { criterionLine, readCriterionLine } from './criterion-line.ts';
import { linesOf, NOTHING, readNumber, readPair, readTime, writeTime } from './lines.ts';

const TITLE = '# Job';
const KEY_LINE = /^- ([a-z-]+): ?(.*)$/s;
const MILESTONE_HEADING = /^### (\S+) · (.*)$/;
const ETA_KEY = /^[\da-f]{1,32}$/;

export function milestoneHeading({ id, title }: Milestone): string {
  return `${id} · ${oneLine(title, INSTRUCTION_CHARS)}`;
}

/** People read the line itself. What it was made from stands beside it, and counts while it still says the same. */
function statusLines(statusLine: Sayable): string[] {
  const line = `- status-line: ${oneLine(fillPlaceholders(statusLine))}`;
  return typeof statusLine === 'string' ? [line] : [line, `- status-said: ${JSON.stringify(statusLine)}`];
}

function readStatusLine(line: string, made: string): Sayable {
  const said = readSaid(parseJson(made));
  return said && oneLine(fillPlaceholders(said)) === line ? said : line;
}

function headLines(job: JobHead): string[] {
  return [
    `- id: ${job.id}`,
    `- status: ${job.status}`,
    ...statusLines(job.statusLine),
    `- created: ${writeTime(job.createdAt)}`,
    `- updated: ${writeTime(job.updatedAt)}`,
    `- resumes: ${job.resumes}`,
    `- checkpoint: ${job.checkpointAt === null ? NOTHING : writeTime(job.checkpointAt)}`,
    `- paused-for: ${job.pausedFor ?? NOTHING}`,
    ...(job.etaKey ? [`- eta-key: ${job.etaKey}`] : []),
    ...(Object.keys(job.bounds).length > 0 ? [`- limits: ${JSON.stringify(job.bounds)}`] : []),
  ];
}

function budgetLines({ budget, allowance, spent }: JobHead): string[] {
  return [
    `- working-hours: ${budget.workingHours} (spent ${(spent.workingMs / HOUR_MS).toFixed(2)} h)`,
    `- cost-usd: ${budget.costUsd} (spent ${spent.costUsd.toFixed(4)})`,
    `- external-actions: ${budget.externalActions} (spent ${spent.externalActions})`,
    `- allowance: hours=${allowance.workingHours} cost=${allowance.costUsd} external=${allowance.externalActions}`,
    `- spent: ms=${spent.workingMs} cost=${spent.costUsd} external=${spent.externalActions}`,
  ];
}

function milestoneLines(milestone: Milestone): string[] {
  const { attempts, failures, sinceAsked, replans, waitFor } = milestone;
  return [
    `- status: ${milestone.status}`,
    `- depends: ${milestone.dependsOn.join(', ') || NOTHING}`,
    `- counts: attempts=${attempts} failures=${failures} since-asked=${sinceAsked} replans=${replans}`,
    `- wait: ${waitFor ? JSON.stringify(waitFor) : NOTHING}`,
    `- last-error: ${oneLine(milestone.lastError) || NOTHING}`,
    ...milestone.criteria.map(criterionLine),
  ];
}

export function renderJobMd(job: JobHead): string {
  const section = (heading: string, lines: string[]) => `${heading}\n\n${lines.join('\n')}`;
  const quoted = job.sentence.split('\n').map((line) => (line ? `> ${line}` : '>'));
  const sections = [
    section(TITLE, headLines(job)),
    section('## Sentence', quoted),
    section('## Budget', budgetLines(job)),
    section('## Criteria', job.criteria.length > 0 ? job.criteria.map(criterionLine) : ['- none']),
    '## Milestones',
    ...job.milestones.map((milestone) =>
      section(`### ${milestoneHeading(milestone)}`, milestoneLines(milestone)),
    ),
  ];
  return `${sections.join('\n\n')}\n`;
}

/** The lines under each "## " heading, by its name in lower case. Those before the first are "head". */
function splitSections(lines: readonly string[]): (name: string) => string[] {
  let current: string[] = [];
  const sections = new Map([['head', current]]);
  for (const line of lines) {
    if (line.startsWith('## ')) {
      const name = line.slice('## '.length).trim().toLowerCase();
      current = sections.get(name) ?? [];
      sections.set(name, current);
    } else current.push(line);
  }
  return (name) => sections.get(name) ?? [];
}

/** Readers for the "- key: value" lines of a section. A missing key reads as the empty text. */
function keysOf(lines: readonly string[]) {
  const values = new Map<string, string>();
  for (const line of lines) {
    const [, key, value = ''] = KEY_LINE.exec(line) ?? [];
    if (key) values.set(key, value);
  }
  const text = (key: string) => values.get(key) ?? '';
  return {
    text,
    optional: (key: string) => (text(key) === NOTHING ? '' : text(key)),
    number: (key: string) => readNumber(text(key).split(' ')[0]),
    pair: (key: string, name: string) => readNumber(readPair(text(key), name)),
  };
}

const criteriaIn = (lines: readonly string[]) => lines.flatMap((line) => readCriterionLine(line) ?? []);

function readMilestone(id: string, title: string, lines: readonly string[]): Milestone {
  const { text, optional, pair } = keysOf(lines);
  return {
    ...newMilestone(id, title),
    criteria: criteriaIn(lines),
    dependsOn: optional('depends')
      .split(',')
      .flatMap((other) => other.trim() || []),
    status: oneOf(text('status'), MILESTONE_STATUSES, 'todo'),
    attempts: pair('counts', 'attempts'),
    failures: pair('counts', 'failures'),
    sinceAsked: pair('counts', 'since-asked'),
    replans: pair('counts', 'replans'),
    waitFor: readTrigger(parseJson(text('wait'))),
    lastError: optional('last-error'),
  };
}

/** The lines under a damaged heading are dropped with it, so that they cannot overwrite the milestone above. */
function readMilestones(lines: readonly string[]): Milestone[] {
  const starts = lines.flatMap((line, index) => (line.startsWith('### ') ? [index] : []));
  return starts.flatMap((start, position) => {
    const [heading = '', ...body] = lines.slice(start, starts[position + 1]);
    const [, id, title = ''] = MILESTONE_HEADING.exec(heading) ?? [];
    return id ? [readMilestone(id, title, body)] : [];
  });
}

function readSentence(lines: readonly string[]): string {
  return lines
    .filter((line) => line === '>' || line.startsWith('> '))
    .map((line) => line.slice('> '.length))
    .join('\n');
}

function readBudgets(lines: readonly string[]): Pick<JobHead, 'budget' | 'allowance' | 'spent'> {
  const { number, pair } = keysOf(lines);
  const costAndActions = (key: string) => ({
    costUsd: pair(key, 'cost'),
    externalActions: pair(key, 'external'),
  });
  return {
    budget: {
      workingHours: number('working-hours'),
      costUsd: number('cost-usd'),
      externalActions: number('external-actions'),
    },
    allowance: { workingHours: pair('allowance', 'hours'), ...costAndActions('allowance') },
    spent: { workingMs: pair('spent', 'ms'), ...costAndActions('spent') },
  };
}

/** Null for a text that is not a job, or names none. */
export function parseJobMd(markdown: string): JobHead | null {
  const [first = '', ...lines] = linesOf(markdown);
  const section = splitSections(lines);
  const { text, optional, number } = keysOf(section('head'));
  if (first.trim() !== TITLE || !text('id')) return null;
  return {
    id: text('id'),
    sentence: readSentence(section('sentence')),
    createdAt: readTime(text('created')),
    updatedAt: readTime(text('updated')),
    status: oneOf(text('status'), JOB_STATUSES, 'paused'),
    statusLine: readStatusLine(text('status-line'), text('status-said')),
    criteria: criteriaIn(section('criteria')),
    milestones: readMilestones(section('milestones')),
    ...readBudgets(section('budget')),
    pausedFor: oneOf(text('paused-for'), BUDGET_KINDS, null),
    resumes: number('resumes'),
    checkpointAt: optional('checkpoint') ? readTime(text('checkpoint')) : null,
    bounds: readBounds(text('limits') ? (parseJson(text('limits')) ?? false) : null),
    ...(ETA_KEY.test(text('eta-key')) && { etaKey: text('eta-key') }),
  };
}
