// What runs on the computer, what ran, and what a run did.
import { type AgentPhase, type AgentRun, type RunStep, stepText } from '../../../../shared/agent/run.ts';
import type { RunRow } from '../../../../shared/agent/run-row.ts';
import { stepProblem } from '../../../../shared/agent/step-problems.ts';
import { closingInArabic } from '../../../../shared/agent/tasks/run-answer.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import type { JobView } from '../../../../shared/jobs/views.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { markdownToMessage } from '../../../../shared/markdown/plain-text.ts';
import type { TerminalJob } from '../../../abilities/coding/records/processes.ts';
import { arabicRough, clip, durationWords, taskLine } from './pieces.ts';

const PHASE_WORDS: Partial<Record<AgentPhase, readonly [string, string]>> = {
  confirm: ['waiting for your OK', 'ينتظر موافقتك'],
  ask: ['waiting for your answer', 'ينتظر إجابتك'],
  error: ['stopped with an error', 'توقف بخطأ'],
  done: ['finished', 'انتهى'],
};

const OUTCOME_AR = new Map([
  ['done', 'تمت'],
  ['partly', 'تمت جزئيًا'],
  ['stopped', 'أُوقفت'],
  ['asked', 'سألت سؤالًا'],
  ['answered', 'أُجيب عنها'],
  ['unfinished', 'لم تكتمل'],
  ['limit', 'بلغت الحد'],
]);

const ENDED_PHASES: AgentPhase[] = ['done', 'error', 'idle'];
const LISTED = 5;
const LISTED_JOBS = 6;

const atLeastASecond = (ms: number) => Math.max(SECOND_MS, ms);

function outcomeWord({ outcome, ok }: { outcome?: string; ok: boolean }, ar: boolean): string {
  const code = outcome ?? (ok ? 'done' : 'unfinished');
  return (ar && OUTCOME_AR.get(code)) || code;
}

function liveLine({ task, phase, status, startedAt }: StatusRun, now: number, ar: boolean): string {
  const own = PHASE_WORDS[phase]?.[ar ? 1 : 0] ?? (ar ? '' : clip(fillPlaceholders(status), 80));
  const age = durationWords(now - startedAt, ar) || (ar ? 'بدأ للتو' : 'just started');
  return `• ${taskLine(task, 140)} — ${own || (ar ? 'قيد العمل' : 'working')} (${age})`;
}

type StatusRun = Pick<AgentRun, 'phase' | 'status' | 'startedAt' | 'task'>;
type HistoryRun = Pick<RunRow, 'ok' | 'startedAt' | 'savedMs' | 'task' | 'outcome'>;

function historyLine(
  run: HistoryRun,
  now: number,
  rough: (ms: number) => string | null,
  ar: boolean,
): string {
  const age = now - Date.parse(run.startedAt);
  const since = Number.isNaN(age) ? '' : durationWords(atLeastASecond(age), ar);
  const saved = run.savedMs > 0 ? rough(run.savedMs) : null;
  return [
    `• ${taskLine(run.task, 120)} — ${outcomeWord(run, ar)}`,
    since && (ar ? `، منذ ${since}` : `, ${since} ago`),
    saved && (ar ? `، وفّرت ${arabicRough(saved)}` : `, saved ${saved}`),
  ]
    .filter(Boolean)
    .join('');
}

interface Status {
  runs: readonly StatusRun[];
  history: readonly HistoryRun[];
  /** How many tasks from Telegram wait in line. */
  waiting: number;
  now: number;
}

export function statusText(
  { runs, history, waiting, now }: Status,
  rough: (ms: number) => string | null,
  ar: boolean,
): string {
  const live = runs.filter(({ phase }) => !ENDED_PHASES.includes(phase));
  const working = ar ? 'يعمل الآن على:' : 'Working on now:';
  const resting = ar ? 'لا شيء يعمل على جهازك الآن.' : 'Nothing is running on your computer right now.';
  const recently = ar ? 'مؤخرًا:' : 'Recently:';
  const none = ar ? 'لا توجد مهام في السجل بعد.' : 'No tasks in the history yet.';
  return [
    ...(live.length > 0
      ? [working, ...live.slice(0, LISTED).map((run) => liveLine(run, now, ar))]
      : [resting]),
    ...(waiting > 0
      ? [ar ? `في الانتظار من Telegram: ${waiting}` : `Waiting in line from Telegram: ${waiting}`]
      : []),
    '',
    ...(history.length > 0
      ? [recently, ...history.slice(0, LISTED).map((run) => historyLine(run, now, rough, ar))]
      : [none]),
  ].join('\n');
}

const mark = (ok: boolean) => (ok ? '✓' : '✗');

function stepLine(step: RunStep, ar: boolean): string {
  return `${mark(step.ok)} ${clip(stepText(step, ar ? closingInArabic : fillPlaceholders), 140)}`;
}

function stepWithProblem(step: RunStep, ar: boolean): string {
  const problem = step.ok ? undefined : stepProblem(step, ar ? 'ar' : 'en');
  return `${stepLine(step, ar)}${problem ? ` — ${clip(problem, 120)}` : ''}`;
}

export interface DetailsRecord extends Pick<RunRow, 'task' | 'ok' | 'ms' | 'result' | 'outcome' | 'steps'> {
  files: readonly string[];
}

export function detailsText(
  { task, ms, result, steps, files, ...ended }: DetailsRecord,
  ar: boolean,
): string {
  const [shownSteps, shownFiles] = [15, 10];
  const took = durationWords(ms, ar);
  const unit = ar ? 'خطوة' : steps.length === 1 ? 'step' : 'steps';
  const more = steps.length - shownSteps;
  const about = taskLine(task, 140);
  const answer = markdownToMessage(result);
  return [
    ar ? `التفاصيل — «${about}»` : `Details — “${about}”`,
    [outcomeWord(ended, ar), took, `${steps.length} ${unit}`].filter(Boolean).join(' · '),
    ...(steps.length > 0
      ? [
          '',
          ar ? 'ما فعلته:' : 'What I did:',
          ...steps.slice(0, shownSteps).map((step) => stepWithProblem(step, ar)),
        ]
      : []),
    ...(more > 0 ? [ar ? `… و${more} أخرى` : `… and ${more} more`] : []),
    ...(files.length > 0
      ? ['', ar ? 'الملفات:' : 'Files:', ...files.slice(0, shownFiles).map((path) => `• ${clip(path, 200)}`)]
      : []),
    ...(answer ? ['', ar ? 'الإجابة كاملة:' : 'The full answer:', answer] : []),
  ].join('\n');
}

export function liveDetailsText(
  { task, status, todo = [], steps }: Pick<AgentRun, 'task' | 'status' | 'todo' | 'steps'>,
  ar: boolean,
): string {
  const about = taskLine(task, 140);
  return [
    ar ? `يعمل الآن — «${about}»` : `Working now — “${about}”`,
    ...(status ? [clip(fillPlaceholders(status), 200)] : []),
    ...(todo.length > 0
      ? ['', ...todo.slice(0, 12).map(({ done, text }) => `${done ? '✓' : '○'} ${clip(text, 140)}`)]
      : []),
    ...(steps.length > 0
      ? ['', ar ? 'آخر الخطوات:' : 'Latest steps:', ...steps.slice(-5).map((step) => stepLine(step, ar))]
      : []),
  ].join('\n');
}

type JobSummary = Pick<JobView, 'sentence' | 'status' | 'statusLine' | 'updatedAt'>;
type CodingSummary = Pick<TerminalJob, 'label' | 'goal' | 'status' | 'startedAt' | 'endedAt'>;

const OPEN_JOBS: readonly string[] = ['working', 'waiting', 'needs-you', 'paused'];
const OPEN_CODING: readonly string[] = ['starting', 'running'];

/** The open ones first, then the newest. */
function inOrder<Job extends { status: string }>(
  jobs: readonly Job[],
  open: readonly string[],
  timeOf: (job: Job) => number,
): Job[] {
  const rank = ({ status }: Job) => (open.includes(status) ? 1 : 0);
  return jobs
    .toSorted((one, other) => rank(other) - rank(one) || timeOf(other) - timeOf(one))
    .slice(0, LISTED_JOBS);
}

function codingLine(job: CodingSummary, now: number, ar: boolean): string {
  const { label, goal, status, startedAt, endedAt } = job;
  const lasted = durationWords(atLeastASecond((endedAt ?? now) - startedAt), ar);
  const isOpen = OPEN_CODING.includes(status);
  const english = isOpen ? `running for ${lasted}` : `${status} after ${lasted}`;
  const arabic = isOpen ? `يعمل منذ ${lasted}` : `${status} بعد ${lasted}`;
  return `• ${label}${goal ? ` — ${clip(goal, 100)}` : ''} — ${ar ? arabic : english}`;
}

export function jobsText(
  jobs: readonly JobSummary[],
  coding: readonly CodingSummary[],
  now: number,
  ar: boolean,
): string {
  const long = inOrder(jobs, OPEN_JOBS, ({ updatedAt }) => updatedAt).map(
    ({ sentence, statusLine, status }) =>
      `• ${clip(sentence, 120)} — ${clip(fillPlaceholders(statusLine) || status, 160)}`,
  );
  const terminals = inOrder(coding, OPEN_CODING, ({ startedAt }) => startedAt).map((job) =>
    codingLine(job, now, ar),
  );
  if (long.length + terminals.length === 0) {
    return ar
      ? 'لا توجد مهام طويلة أو أعمال برمجة جارية أو حديثة.'
      : 'No jobs or coding jobs are running or recently finished.';
  }
  return [
    ...(long.length > 0 ? [ar ? 'المهام الطويلة:' : 'Jobs:', ...long] : []),
    ...(long.length > 0 && terminals.length > 0 ? [''] : []),
    ...(terminals.length > 0 ? [ar ? 'أعمال البرمجة:' : 'Coding jobs:', ...terminals] : []),
  ].join('\n');
}
