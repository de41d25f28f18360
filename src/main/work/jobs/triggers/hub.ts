// The watches that wake milestones and automations. Each fires once; its owner stores the trigger and arms it again.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { type Trigger, type TriggerOf } from '../../../../shared/jobs/trigger.ts';
import { type Sayable, said } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { logger } from '../../../core/log/logger.ts';
import { parseOwnerKey } from '../record/model.ts';
import { fileIdentity, fileStamp, stampedAt, type TriggerEnvironment } from './environment.ts';
import { hashPage, matchesNotification, matchesPageEvent, type PageEvent, type Toast } from './matching.ts';

const log = logger('triggers');

export const PAGE_EVERY_MS = 5 * MINUTE_MS;
const EMAIL_EVERY_MS = 2 * MINUTE_MS;
/** A file that was written to within this time may still be a download or a copy on its way. */
const STILL_AFTER_MS = 5 * SECOND_MS;
/** A log never rests, so its change counts after this time. */
const LONGEST_WRITING_MS = 10 * MINUTE_MS;
const ARRIVED_NAMED = 5;
const PAGE_TITLE_CHARS = 200;
const TOAST_CHARS = 600;

/**
 * The baseline of a file that was not there. An empty one would not be stored, and a file written while the program
 * was closed would then become its own baseline and wake nothing.
 */
const MISSING = 'missing';

const BLOCKERS = {
  mail: said(
    'No mail integration is connected yet, so a reply cannot be seen. Answer the job yourself when it comes.',
  ),
  notifications: said('Turn on "Watch Windows notifications" in Settings → Agent so this can wake up.'),
  pages: said('Pages cannot be checked in this build.'),
};

export interface Watch {
  owner: string;
  trigger: Trigger;
  since: number;
  /** When its page was last fetched, or its mail source last asked. */
  checkedAt: number;
  /** The identity of a file that has already been dealt with, and does not count as appearing. */
  handledFile?: string;
  /** The size of its file, and since when that has stood still, as far as it was seen to change. */
  size?: { file: string; bytes: number; since: number };
  /** When its file was first found to be news that was still being written. */
  writingSince?: number;
  /** Looks at a file again that was still being written. */
  nextLook?: NodeJS.Timeout;
}

type OnFire = (owner: string, trigger: Trigger, detail: string) => void;

export class TriggerHub {
  readonly #env: TriggerEnvironment;
  readonly #onFire: OnFire;
  readonly #watches = new Map<string, Watch>();
  readonly #folderStops = new Map<string, Unsubscribe>();

  constructor(env: TriggerEnvironment, onFire: OnFire) {
    this.#env = env;
    this.#onFire = onFire;
  }

  /** Replaces the owner's watch. Some baselines are written into `trigger` itself, for its owner to store. */
  add(owner: string, trigger: Trigger, handledFile?: string): void {
    this.remove(owner);
    const watch: Watch = { owner, trigger, since: this.#env.now(), checkedAt: 0, handledFile };
    this.#watches.set(owner, watch);
    if (trigger.kind === 'file') {
      if (trigger.change) trigger.baseline ??= fileStamp(this.#env, trigger.path) || MISSING;
      this.#lastGrowth(watch, trigger.path);
      const stop = this.#env.watchFolder?.(trigger.path, () => this.#checkNow(watch));
      if (stop) this.#folderStops.set(owner, stop);
    }
    if (trigger.kind === 'email-reply') trigger.baseline ??= new Date(watch.since).toISOString();
    if (trigger.kind === 'page' && !trigger.baseline) void this.#checkPage(watch, trigger);
    // Not at once: the owner is still in the middle of arming it.
    queueMicrotask(() => this.#checkNow(watch));
  }

  remove(owner: string): void {
    clearTimeout(this.#watches.get(owner)?.nextLook);
    this.#watches.delete(owner);
    this.#folderStops.get(owner)?.();
    this.#folderStops.delete(owner);
  }

  list(): Watch[] {
    return [...this.#watches.values()];
  }

  /** Why the trigger cannot fire at present. */
  blocker(trigger: Trigger, notificationsOn: boolean): Sayable | null {
    if (trigger.kind === 'email-reply' && !this.#env.mail?.isConnected()) return BLOCKERS.mail;
    if (trigger.kind === 'notification' && !notificationsOn) return BLOCKERS.notifications;
    if (trigger.kind === 'page' && !this.#env.fetchPage) return BLOCKERS.pages;
    return trigger.kind === 'file' ? (this.#env.refusal?.(trigger.path) ?? null) : null;
  }

  /** Checks the triggers that are polled. Ticks may overlap. */
  async tick(): Promise<void> {
    for (const watch of this.list()) {
      if (!this.#isCurrent(watch)) continue;
      const { trigger } = watch;
      const unchecked = this.#env.now() - watch.checkedAt;
      if (trigger.kind === 'page' && unchecked >= PAGE_EVERY_MS) await this.#checkPage(watch, trigger);
      else if (trigger.kind === 'email-reply' && unchecked >= EMAIL_EVERY_MS)
        await this.#checkMail(watch, trigger);
      else this.#checkNow(watch);
    }
  }

  /** Like the other events, it gives the owners that fired. */
  notification(toast: Toast): string[] {
    const said = [toast.title, toast.body].filter(Boolean).join(' — ');
    const detail = cutText(`a ${toast.app || 'Windows'} notification: ${said}`, TOAST_CHARS);
    return this.#fireWhere(({ trigger }) => matchesNotification(trigger, toast), detail);
  }

  pageEvent(event: PageEvent): string[] {
    const detail = `the page ${event.url} now shows "${cutText(event.title, PAGE_TITLE_CHARS)}"`;
    return this.#fireWhere(
      ({ trigger }) => trigger.kind === 'page' && matchesPageEvent(trigger, event),
      detail,
    );
  }

  /** Every job numbers its questions from "q1", so an answer wakes only the milestones of its own job. */
  answer(jobId: string, questionId: string, text: string): string[] {
    return this.#fireWhere(
      ({ owner, trigger }) =>
        trigger.kind === 'answer' &&
        trigger.questionId === questionId &&
        parseOwnerKey(owner)?.jobId === jobId,
      `you answered: ${text}`,
    );
  }

  #isCurrent(watch: Watch): boolean {
    return this.#watches.get(watch.owner) === watch;
  }

  #fire(watch: Watch, detail: string): void {
    if (!this.#isCurrent(watch)) return;
    this.remove(watch.owner);
    try {
      this.#onFire(watch.owner, watch.trigger, detail);
    } catch (error) {
      log.warn('a wake-up threw:', error);
    }
  }

  #fireWhere(matches: (watch: Watch) => boolean, detail: string): string[] {
    const due = this.list().filter(matches);
    for (const watch of due) this.#fire(watch, detail);
    return due.map(({ owner }) => owner);
  }

  /** The triggers that need no waiting to check: times and files. */
  #checkNow(watch: Watch): void {
    const { trigger } = watch;
    const hasCome = trigger.kind === 'time' && trigger.at <= this.#env.now();
    if (hasCome && this.#env.dateHolds?.() !== false) this.#fire(watch, 'the time came');
    if (trigger.kind === 'file') this.#checkFile(watch, trigger);
  }

  #checkFile(watch: Watch, { path, change, baseline }: TriggerOf<'file'>): void {
    const stamp = fileStamp(this.#env, path);
    const isNews = change ? stamp !== baseline : fileIdentity(this.#env, path) !== watch.handledFile;
    if (!stamp || !isNews) return;
    const now = this.#env.now();
    watch.writingSince ??= now;
    const lastWrite = Math.max(this.#lastGrowth(watch, path), this.#env.stat(path)?.mtimeMs ?? 0);
    const isAtRest = Math.abs(now - lastWrite) >= STILL_AFTER_MS;
    const neverRests = change && now - watch.writingSince >= LONGEST_WRITING_MS;
    if ((isAtRest || neverRests) && !this.#env.isReceiving?.(path)) {
      this.#fire(watch, `${path} ${change ? this.#whatChanged(watch, path, baseline) : 'is there'}`);
      return;
    }
    clearTimeout(watch.nextLook);
    watch.nextLook = setTimeout(() => this.#checkNow(watch), STILL_AFTER_MS).unref();
  }

  #whatChanged({ since }: Watch, path: string, baseline = ''): string {
    const arrivedAfter = (time: number) => this.#env.arrivedIn?.(path, time) ?? [];
    const lately = arrivedAfter(since);
    // What came while the program was closed is older than the watch.
    const arrived = lately.length > 0 ? lately : arrivedAfter(stampedAt(baseline));
    if (arrived.length === 0) return 'was written';
    return `has these new files: ${arrived.slice(0, ARRIVED_NAMED).join(', ')}`;
  }

  /** Windows tells the time of the last write only once a file is closed, so its size is followed as well. */
  #lastGrowth(watch: Watch, path: string): number {
    const file = fileIdentity(this.#env, path);
    const bytes = this.#env.stat(path)?.size ?? 0;
    const before = watch.size;
    if (before?.file !== file) watch.size = { file, bytes, since: 0 };
    else if (before.bytes !== bytes) watch.size = { file, bytes, since: this.#env.now() };
    return watch.size?.since ?? 0;
  }

  /** The first text that comes back is the baseline, which lives only in the watch. */
  async #checkPage(watch: Watch, trigger: TriggerOf<'page'>): Promise<void> {
    watch.checkedAt = this.#env.now();
    const html = await this.#env.fetchPage?.(trigger.url);
    if (typeof html !== 'string') return;
    const hash = hashPage(html);
    if (!trigger.baseline) watch.trigger = { ...trigger, baseline: hash };
    else if (hash !== trigger.baseline) this.#fire(watch, `${trigger.url} changed`);
  }

  async #checkMail(watch: Watch, { thread, from, baseline = '' }: TriggerOf<'email-reply'>): Promise<void> {
    const { mail } = this.#env;
    if (!mail?.isConnected()) return;
    watch.checkedAt = this.#env.now();
    try {
      const { replied, detail } = await mail.hasReply(thread, Date.parse(baseline) || watch.since, from);
      if (replied) this.#fire(watch, detail || `a reply on "${thread}"`);
    } catch (error) {
      log.warn(`${mail.name} could not be asked about "${thread}":`, error);
    }
  }
}
