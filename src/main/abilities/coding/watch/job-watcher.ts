// Follows every job of a coding agent from its start to its end, and has its work judged then. It only watches: what
// follows from what it sees is up to its listener.
import fs from 'node:fs';
import {
  type JobFinish,
  type JobWatchEvent,
  type JobWatchView,
  MAX_FOLLOW_UP_ROUNDS,
  reasonsText,
  type WatchPhase,
} from '../../../../shared/agent/tasks/coding-watch.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { MINUTE_MS, SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { type Said, said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { pidAlive } from '../../../core/process/running.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { outsidePrivacyScope } from '../../../core/store/incognito.ts';
import { toolIdOf } from '../agents/agent-names.ts';
import { canResume } from '../agents/agent-state.ts';
import { exitCodeIn, folderOf } from '../jobs/job-folder.ts';
import { lastName } from '../launch/quoting.ts';
import { readLogEnd, tailLines } from '../records/log-text.ts';
import { getProcess, isLive, listProcesses, onAnyProcess, type TerminalJob } from '../records/processes.ts';
import { canTypeInto } from './answers/type-keys.ts';
import { judgeEnded } from './judge-ended.ts';
import { chainRounds, isAgentJob } from './job-facts.ts';
import { assess, type JobAssessment, PROMPT_SETTLE_MS } from './signals/assess.ts';
import { isNewQuestion, type SeenQuestion } from './signals/prompts.ts';
import { type FollowUp, followUpDecision, type JobVerdict } from './verdict/judge.ts';

const log = logger('jobwatch');

const TICK_MS = 10 * SECOND_MS;
const TAIL_BYTES = 16_000;
const TAIL_LINES = 40;
/** Folds a burst of changes in a job's folder into one check. */
const DEBOUNCE_MS = 400;
/** The process has to be missing this often in a row before the job counts as ended. */
const DEAD_TICKS = 2;
/** During a silence, signs of life outside the log are looked for. */
const PROBE_EVERY_MS = MINUTE_MS;
const MAX_QUEUED = 10;
const MAX_REASONS = 6;

/** Nothing is looked at any more. Only whoever follows the events moves such a job on. */
const SETTLED: readonly WatchPhase[] = ['finished', 'needs-you', 'stopped', 'continuing'];

export interface AskedQuestion extends SeenQuestion {
  /** Another for each question that the job asks; the same when it only draws its prompt again. */
  number: number;
}

interface Watch {
  readonly id: string;
  readonly tool: string;
  /** Started in this run of the program, which then also records its end. */
  readonly managed: boolean;
  phase: WatchPhase;
  verdict: JobVerdict | null;
  reasons: Said[];
  /** Only while the phase is "needs-input". */
  question: AskedQuestion | null;
  /** The last one that was asked; null once it has been answered. */
  asked: AskedQuestion | null;
  questions: number;
  /** Of the log at the last look. */
  size: number;
  tail: string;
  lastOutputAt: number;
  lastActivityAt: number;
  probedAt: number;
  deadTicks: number;
  /** The tail that ended in the question. */
  askedTail: string;
  /** That tail once an answer was typed: until it changes, the prompt in it is not asked again. */
  answeredTail: string | null;
  queued: string[];
  stopWatching: Unsubscribe;
  /** Looks again once a prompt at the end of the log counts. */
  settling: Timer | undefined;
  /** A check is under way, and whether another is wanted after it. */
  checking: boolean;
  again: boolean;
}

export interface WatcherHooks {
  onEvent(event: JobWatchEvent, view: JobWatchView, job: TerminalJob): void;
  onJudged(view: JobWatchView, verdict: JobVerdict, next: FollowUp, job: TerminalJob): unknown;
  setting(): JobFinish;
  /** The run that started a job is still at work, and reports on it itself. */
  isRunLive(runId: string | undefined): boolean;
  /** The latest sign of life that is not in the job's log. */
  activityOf(job: TerminalJob, tool: string): Promise<number>;
}

function minutes(ms: number): number {
  return Math.max(1, Math.round(ms / MINUTE_MS));
}

function reasonsFor({ state, silentMs, ...rest }: Exclude<JobAssessment, { state: 'ended' }>): Said[] {
  const silence = { minutes: minutes(silentMs) };
  if (state === 'stuck')
    return [said('no output for {minutes} min — it may be waiting for input or stuck', silence)];
  if (state === 'quiet') return [said('no output for {minutes} min', silence)];
  if (!('question' in rest)) return [];
  return [
    rest.question.confidence === 'silence'
      ? said('no output for {minutes} min after a question', silence)
      : said('it is waiting for an answer'),
  ];
}

/** Calls `onChange` shortly after something in the folder has changed. The check timer finds what this misses. */
function watchFolder(folder: string, onChange: () => void): Unsubscribe {
  let pending: Timer | undefined;
  const watcher = orElse(
    () =>
      fs.watch(folder, { persistent: false }, () => {
        pending ??= setTimeout(() => {
          pending = undefined;
          onChange();
        }, DEBOUNCE_MS).unref();
      }),
    null,
  );
  watcher?.on('error', () => {});
  return () => {
    clearTimeout(pending);
    watcher?.close();
  };
}

export class JobWatcher {
  readonly #hooks: WatcherHooks;
  readonly #watches = new Map<string, Watch>();
  #unsubscribe: Unsubscribe | undefined;
  #ticking: Timer | undefined;
  #seq = 0;

  constructor(hooks: WatcherHooks) {
    this.#hooks = hooks;
  }

  start(): void {
    if (this.#unsubscribe) return;
    // The watch outlives the run that starts a job.
    this.#unsubscribe = onAnyProcess((job) => outsidePrivacyScope(() => this.#onChange(job)));
    for (const job of listProcesses()) if (isLive(job)) this.#onChange(job);
  }

  stop(): void {
    this.#unsubscribe?.();
    this.#unsubscribe = undefined;
    this.#stopTicking();
    for (const watch of this.#watches.values()) letGo(watch);
    this.#watches.clear();
  }

  /** Null when the job is not watched, or no longer on record. */
  get(id: string): JobWatchView | null {
    const [watch, job] = [this.#watches.get(id), getProcess(id)];
    return watch && job ? this.#view(watch, job) : null;
  }

  /** Newest first. */
  list(): JobWatchView[] {
    return listProcesses().flatMap(({ id }) => this.get(id) ?? []);
  }

  question(id: string): AskedQuestion | null {
    return this.#watches.get(id)?.question ?? null;
  }

  setPhase(id: string, phase: WatchPhase, reasons?: Said[]): void {
    const watch = this.#watches.get(id);
    if (!watch) return;
    if (reasons) watch.reasons = reasons;
    if (phase !== 'needs-input') watch.question = null;
    this.#move(watch, phase);
  }

  /** Keeps a message until the job has ended. Gives how many wait. */
  queue(id: string, text: string): number {
    const watch = this.#watches.get(id);
    if (!watch) return 0;
    watch.queued = [...watch.queued, text].slice(-MAX_QUEUED);
    return watch.queued.length;
  }

  takeQueued(id: string): string[] {
    return this.#watches.get(id)?.queued.splice(0) ?? [];
  }

  /** An answer was typed. Until the job prints something, its prompt stays on the screen. */
  answered(id: string): void {
    const watch = this.#watches.get(id);
    if (!watch) return;
    // The job may have gone on already, and ask something else.
    watch.answeredTail = watch.tail === watch.askedTail ? watch.tail : null;
    watch.asked = null;
    this.setPhase(id, 'watching', []);
  }

  /** Looks at the job now. Resolves when that is done. */
  async check(id: string): Promise<void> {
    const watch = this.#watches.get(id);
    if (!watch) return;
    if (watch.checking) {
      watch.again = true;
      return;
    }
    watch.checking = true;
    try {
      do {
        watch.again = false;
        await this.#look(watch);
      } while (watch.again && this.#isWatched(watch));
    } catch (error) {
      log.warn(`could not check ${id}:`, errorMessage(error));
    } finally {
      watch.checking = false;
    }
  }

  #isWatched(watch: Watch): boolean {
    return this.#watches.get(watch.id) === watch;
  }

  #onChange(job: TerminalJob): void {
    if (!isAgentJob(job)) return;
    const watch = this.#watches.get(job.id);
    if (!watch && isLive(job)) this.#attach(job);
    else if (watch && !isLive(job)) void this.check(job.id);
  }

  #attach(job: TerminalJob): void {
    const { id, label, logPath, reattached } = job;
    const changedAt = statOrNull(logPath)?.mtimeMs ?? Date.now();
    const folder = folderOf(job);
    this.#watches.set(id, {
      id,
      tool: toolIdOf(label),
      managed: !reattached,
      phase: 'watching',
      verdict: null,
      reasons: [],
      question: null,
      asked: null,
      questions: 0,
      size: 0,
      tail: '',
      lastOutputAt: changedAt,
      lastActivityAt: changedAt,
      probedAt: 0,
      deadTicks: 0,
      askedTail: '',
      answeredTail: null,
      queued: [],
      stopWatching: folder ? watchFolder(folder, () => void this.check(id)) : () => {},
      settling: undefined,
      checking: false,
      again: false,
    });
    log.info(`watching ${id} ${label}${reattached ? ' (picked up again after a restart)' : ''}`);
    this.#emit(id);
    this.#ticking ??= setInterval(() => this.#tick(), TICK_MS).unref();
    void this.check(id);
  }

  /** Only the newest jobs stay on record. */
  #forgetVanished(): void {
    for (const [id, watch] of this.#watches) {
      if (getProcess(id)) continue;
      letGo(watch);
      this.#watches.delete(id);
    }
  }

  #tick(): void {
    this.#forgetVanished();
    const unsettled = [...this.#watches.values()].filter(({ phase }) => !SETTLED.includes(phase));
    for (const { id } of unsettled) void this.check(id);
    if (unsettled.length === 0) this.#stopTicking();
  }

  #stopTicking(): void {
    clearInterval(this.#ticking);
    this.#ticking = undefined;
  }

  async #look(watch: Watch): Promise<void> {
    const job = getProcess(watch.id);
    const waitsForPerson = watch.question?.confidence === 'ended';
    if (!job || SETTLED.includes(watch.phase) || waitsForPerson) return;
    await this.#readLog(watch, job);
    const now = Date.now();
    if (now - Math.max(watch.lastActivityAt, watch.probedAt) >= PROBE_EVERY_MS) {
      watch.probedAt = now;
      const seenAt = await this.#hooks.activityOf(job, watch.tool).catch(() => 0);
      watch.lastActivityAt = Math.max(watch.lastActivityAt, Math.min(seenAt, now));
    }
    const folder = folderOf(job);
    const exit = folder ? exitCodeIn(folder) : undefined;
    const { tool, tail, lastOutputAt, lastActivityAt } = watch;
    const live = isLive(job) && (exit !== undefined || this.#isAlive(watch, job));
    const found = assess({ tool, live, exit, tail, lastOutputAt, lastActivityAt, now });
    if (!this.#isWatched(watch)) return;
    if (found.state === 'ended') await this.#judge(watch, found.exit);
    else this.#take(watch, job, found);
  }

  async #readLog(watch: Watch, { logPath }: TerminalJob): Promise<void> {
    const stats = statOrNull(logPath);
    if (!stats || stats.size === watch.size) return;
    const now = Date.now();
    const end = await readLogEnd(logPath, TAIL_BYTES);
    if (!end) return;
    watch.size = stats.size;
    watch.lastOutputAt = Math.max(watch.lastOutputAt, Math.min(stats.mtimeMs || now, now));
    watch.lastActivityAt = Math.max(watch.lastActivityAt, watch.lastOutputAt);
    watch.tail = tailLines(end.text, TAIL_LINES);
    if (watch.answeredTail !== watch.tail) watch.answeredTail = null;
    clearTimeout(watch.settling);
    watch.settling = setTimeout(() => void this.check(watch.id), PROMPT_SETTLE_MS).unref();
  }

  /** The launcher of a job that was started here sees to this itself. */
  #isAlive(watch: Watch, { pid }: TerminalJob): boolean {
    if (watch.managed || !pid) return true;
    watch.deadTicks = pidAlive(pid) ? 0 : watch.deadTicks + 1;
    return watch.deadTicks < DEAD_TICKS;
  }

  #take(watch: Watch, job: TerminalJob, found: Exclude<JobAssessment, { state: 'ended' }>): void {
    if (found.state === 'needs-input') {
      if (watch.answeredTail === null) this.#ask(watch, job, found.question, reasonsFor(found));
      return;
    }
    watch.question = null;
    watch.reasons = reasonsFor(found);
    this.#move(watch, found.state === 'working' ? 'watching' : found.state);
  }

  #ask(watch: Watch, job: TerminalJob, question: SeenQuestion, reasons: Said[]): void {
    const isNew = isNewQuestion(question, watch.asked);
    if (isNew) watch.questions++;
    const isOutOfReach = question.kind === 'secret' || !canTypeInto(job);
    const answerBy = isOutOfReach ? 'terminal' : question.answerBy;
    watch.question = { ...question, answerBy, number: watch.questions };
    watch.asked = watch.question;
    watch.askedTail = watch.tail;
    watch.reasons = reasons;
    this.#move(watch, 'needs-input', isNew);
  }

  async #judge(watch: Watch, exit: number | null): Promise<void> {
    const { id, managed } = watch;
    this.setPhase(id, 'checking');
    const judged = await judgeEnded(id, { managed, exit });
    const job = getProcess(id);
    if (!judged || !job || !this.#isWatched(watch)) return;

    const { verdict, question, reasons, stopped } = judged;
    watch.verdict = judged;
    watch.reasons = reasons;
    const next = followUpDecision(judged, {
      setting: this.#hooks.setting(),
      rounds: chainRounds(job.chain ?? id),
      maxRounds: MAX_FOLLOW_UP_ROUNDS,
      runStillWorking: this.#hooks.isRunLive(job.runId),
    });
    const why = reasons.length > 0 ? ` — ${reasonsText(reasons)}` : '';
    log.info(
      `${id} ${job.label} ended (${job.status}, exit ${job.exitCode ?? 'none'}): ${verdict}${why} → ${next}`,
    );
    this.#settle(watch, next, stopped, question);
    letGo(watch);
    const view = this.get(id);
    if (view) void Promise.try(() => this.#hooks.onJudged(view, judged, next, job)).catch(afterCheckFailed);
  }

  #settle(watch: Watch, next: FollowUp, stopped: boolean, question: string): void {
    if (stopped) return this.#move(watch, 'stopped', true);
    if (next !== 'ask-person') return this.#move(watch, 'finished', true);
    if (!question) {
      watch.reasons = [...watch.reasons, said('{n} follow-up rounds used', { n: MAX_FOLLOW_UP_ROUNDS })];
      return this.#move(watch, 'needs-you', true);
    }
    watch.question = {
      text: question,
      kind: 'text',
      options: [],
      answerBy: canResume(watch.tool) ? 'resume' : 'terminal',
      confidence: 'ended',
      seen: [],
      number: ++watch.questions,
    };
    this.#move(watch, 'needs-input', true);
  }

  #move(watch: Watch, phase: WatchPhase, always = false): void {
    const isChange = watch.phase !== phase;
    watch.phase = phase;
    if (isChange || always) this.#emit(watch.id);
  }

  #emit(id: string): void {
    const [watch, job] = [this.#watches.get(id), getProcess(id)];
    if (!watch || !job) return;
    const view = this.#view(watch, job);
    const { phase, verdict, round, question } = view;
    const event = {
      seq: ++this.#seq,
      at: Date.now(),
      id,
      phase,
      verdict,
      round,
      tool: watch.tool,
      prompt: question?.kind ?? null,
    };
    try {
      this.#hooks.onEvent(event, view, job);
    } catch (error) {
      log.warn('a listener threw:', errorMessage(error));
    }
  }

  #view(watch: Watch, job: TerminalJob): JobWatchView {
    const { id, phase, verdict, reasons, question, lastOutputAt, lastActivityAt } = watch;
    const chain = job.chain ?? id;
    return {
      id,
      label: job.label,
      folder: lastName(job.cwd),
      phase,
      verdict: verdict?.verdict ?? null,
      reasons: reasons.slice(0, MAX_REASONS),
      question: question && {
        text: question.text,
        kind: question.kind,
        options: question.options,
        answerBy: question.answerBy,
        confidence: question.confidence,
      },
      chain,
      round: chainRounds(chain),
      maxRounds: MAX_FOLLOW_UP_ROUNDS,
      origin: job.origin ?? 'desktop',
      live: isLive(job),
      visible: job.visible,
      exitCode: job.exitCode ?? null,
      startedAt: job.startedAt,
      endedAt: job.endedAt ?? null,
      lastOutputAt: Math.max(lastOutputAt, lastActivityAt),
      reattached: job.reattached === true,
    };
  }
}

function letGo({ stopWatching, settling }: Watch): void {
  stopWatching();
  clearTimeout(settling);
}

function afterCheckFailed(error: unknown): void {
  log.warn('after the check:', errorMessage(error));
}
