// Asks one of the user's other assistants a question, in its own web app in the user's browser. What the page shows is
// judged in progress.ts; this only puts the commands, the waits and the steps in order.
import {
  type ChatAction,
  type ChatProbe,
  type ChatSite,
  readChatProbe,
  readChatRead,
} from '../../../../../shared/browser/chat.ts';
import { type CommandResult, tabLeftBy } from '../../../../../shared/browser/protocol.ts';
import { errorMessage } from '../../../../../shared/basics/errors.ts';
import { SaidError, sentenceOf } from '../../../../../shared/basics/failures.ts';
import { asNumber, asRecord, asString, type UnknownRecord } from '../../../../../shared/basics/records.ts';
import { SECOND_MS, sleep } from '../../../../../shared/basics/time.ts';
import { fillPlaceholders, type Said, said, type Sayable } from '../../../../../shared/language/said.ts';
import { failureToOpen } from '../../../../abilities/browser/bridge/background-tab.ts';
import { cleanAnswer, pickAnswer, refusalMessage, siteRefusal, suspiciouslyShort } from './clean-answer.ts';
import {
  answerProgress,
  answerVerdict,
  CHAT_TIMING,
  fullestAnswer,
  helperLacksCopy,
  isStaleExtension,
  type SentQuestion,
  signInVerdict,
  type TimedRead,
} from './progress.ts';

const REASK_PROMPT =
  'Please send that same document again as plain markdown text in this chat — not as an image, a canvas or a file. Only the document: the ## headings and one bullet per fact.';
const CONTINUE_CUT_PROMPT =
  'Your last answer was cut off. Continue exactly where it stopped, in the same format, under the same ## headings. Do not repeat anything already written, and no introduction.';
const STALE_EXTENSION_MESSAGE = said(
  'the Dorvane helper in your browser is older than this app. Open the extensions page, press reload on Dorvane, and import again.',
);

const READS_KEPT = 30;
const PROBE_EVERY_MS = 500;
const SEND_AGAIN_AFTER_MS = 800;
const COMMAND_MS = 20_000;
const ACTION_MS: Partial<Record<ChatAction, number>> = { send: 25_000, collect: 60_000, stop: 5000 };

interface AssistantTarget {
  site: ChatSite;
  /** As it is shown, such as "ChatGPT". */
  label: string;
  /** Its page for a new chat. */
  url: string;
}

/** The answer, or its continuation. */
export interface AnswerRound {
  round: number;
  markdown: string;
  /** Since the question was begun. */
  elapsedMs: number;
}

interface AssistantDriveOptions {
  command: (name: string, params: UnknownRecord, timeoutMs: number) => Promise<CommandResult>;
  signal: AbortSignal;
  /** Begins a step that the user sees, and gives the way to end it. */
  step: (words: Said) => (ok: boolean, error?: string) => void;
  /** Gets each round as soon as it is there. */
  onRound: (round: AnswerRound) => void;
  log: (line: string) => void;
}

export type AssistantReply =
  | {
      status: 'answered';
      markdown: string;
      url: string;
      ms: number;
      /** How the answer was found on the page. */
      via: string;
      rounds: AnswerRound[];
      /** The user stopped it during the continuation. */
      stopped?: true;
      /** The browser helper cannot press copy buttons yet. */
      helperOutdated?: true;
    }
  | { status: 'not-signed-in'; detail: string }
  | {
      status: 'failed';
      error: Sayable;
      /** The site would not answer. */
      refused?: true;
      helperOutdated?: true;
    }
  | { status: 'cancelled' };

class Cancelled extends Error {}
class StepFailed extends SaidError {}
/** Goes on to the user even where other failures are put up with. */
class StaleHelper extends StepFailed {}

class Drive {
  readonly #target: AssistantTarget;
  readonly #options: AssistantDriveOptions;
  readonly #startedAt = Date.now();
  readonly #rounds: AnswerRound[] = [];
  #tabId = 0;
  #helperOutdated = false;

  constructor(target: AssistantTarget, options: AssistantDriveOptions) {
    this.#target = target;
    this.#options = options;
  }

  async run(question: string): Promise<AssistantReply> {
    try {
      return await this.#ask(question);
    } catch (error) {
      if (error instanceof Cancelled) {
        this.#stopAnswer();
        return { status: 'cancelled' };
      }
      this.#log(`failed: ${errorMessage(error)}`);
      return { status: 'failed', error: sentenceOf(error), ...this.#outdated() };
    }
  }

  async #ask(question: string): Promise<AssistantReply> {
    const { label } = this.#target;
    await this.#step(said('Opening {label}', { label }), () => this.#open());
    const probe = await this.#step(said('Checking you are signed in to {label}', { label }), () =>
      this.#checkSignIn(),
    );
    if (signInVerdict(probe) === 'out') return { status: 'not-signed-in', detail: signedOutDetail(probe) };
    const tools = probe.tools.join(', ');
    if (tools)
      await this.#step(said('Switching off {tools} in {label}', { tools, label }), () =>
        this.#chat('prepare'),
      );

    let sent = await this.#sendChecked(question, said('Asking {label} what it knows about you', { label }));
    let answer = await this.#awaitAnswer(sent, said("Waiting for {label}'s answer", { label }));
    if (answerVerdict(answer) === 'not-text') {
      await this.#tolerate('switching its tools off', () => this.#chat('prepare'), true);
      sent = await this.#sendChecked(REASK_PROMPT, said('Asking {label} for it as text', { label }));
      answer = await this.#awaitAnswer(sent, said("Waiting for {label}'s text answer", { label }));
      if (answerVerdict(answer) === 'not-text') {
        throw new StepFailed(
          answer.kind === 'empty'
            ? said('{label} answered with nothing readable, twice, instead of text', { label })
            : said('{label} answered with a {kind}, twice, instead of text', {
                label,
                kind: answer.kind,
              }),
        );
      }
    }
    answer = await this.#confirmShort(answer, sent);

    const { markdown: picked, via } = await this.#copyWhole(answer);
    const markdown = cleanAnswer(picked);
    const notice = siteRefusal(markdown);
    if (notice)
      return {
        status: 'failed',
        error: refusalMessage(label, notice),
        refused: true,
        ...this.#outdated(),
      };
    this.#keepRound(markdown);
    const stopped = answer.cutOff === true && (await this.#continue());
    return {
      status: 'answered',
      markdown: this.#rounds.map((round) => round.markdown).join('\n\n'),
      url: probe.url,
      ms: Date.now() - this.#startedAt,
      via: viaOf(answer, via),
      rounds: this.#rounds,
      ...(stopped && { stopped }),
      ...this.#outdated(),
    };
  }

  async #open(): Promise<void> {
    const { url, label } = this.#target;
    const opened = await this.#command('chat.open', { url }, 30_000);
    if (!opened.ok) {
      const failure = failureToOpen(opened);
      const hasLoaded = tabLeftBy(opened.error ?? '') === undefined;
      throw failureOf(hasLoaded ? failure : undefined, said('could not open {url}', { url }));
    }
    this.#tabId = asNumber(asRecord(opened.result).tabId);
    if (!this.#tabId)
      throw new StepFailed(said('the browser did not say which tab it opened for {label}', { label }));
  }

  /** Ends when the box to write in shows, or a sign-in page does. */
  async #checkSignIn(): Promise<ChatProbe> {
    const { pageLimitMs } = CHAT_TIMING;
    const deadline = Date.now() + pageLimitMs;
    for (;;) {
      const probe = await this.#tolerate('looking at the page', () => this.#probe());
      const verdict = signInVerdict(probe);
      if (probe && (verdict === 'out' || (verdict === 'in' && probe.composer))) return probe;
      if (Date.now() >= deadline) {
        const limit = Math.round(pageLimitMs / SECOND_MS);
        const { label } = this.#target;
        throw new StepFailed(
          said('{label} did not show a chat box within {seconds}s', { label, seconds: limit }),
        );
      }
      await this.#pause(PROBE_EVERY_MS);
    }
  }

  #sendChecked(text: string, words: Said): Promise<SentQuestion> {
    return this.#step(words, async () => {
      const begunAt = Date.now();
      const first = await this.#sendOnce(text);
      if (first.sent) return { sentAt: begunAt, answersBefore: first.answersBefore };
      await this.#pause(SEND_AGAIN_AFTER_MS);
      // A question that landed late must not be asked twice.
      const probe = await this.#tolerate('looking for the question', () => this.#probe(), true);
      if (probe && probe.userTurns > first.userTurnsBefore)
        return { sentAt: begunAt, answersBefore: first.answersBefore };
      const sentAt = Date.now();
      const second = await this.#sendOnce(text);
      if (second.sent) return { sentAt, answersBefore: second.answersBefore };
      throw new StepFailed(
        said(
          'the question did not send in {label} — it is in the chat box; press send there and import again',
          { label: this.#target.label },
        ),
      );
    });
  }

  async #sendOnce(text: string) {
    const result = asRecord(await this.#chat('send', { text }));
    this.#log(`${result.sent === true ? 'sent' : 'not sent'}: ${asString(result.reason, '?')}`);
    return {
      sent: result.sent === true,
      answersBefore: asNumber(result.answersBefore),
      // Without a count, nothing can be said to have landed late.
      userTurnsBefore: asNumber(result.userTurnsBefore, Infinity),
    };
  }

  #awaitAnswer(sent: SentQuestion, words: Said): Promise<TimedRead> {
    return this.#step(words, async () => {
      let reads: TimedRead[] = [];
      let before = '';
      for (;;) {
        const read = await this.#tolerate('reading the answer', () => this.#chat('read'));
        if (read) reads = [...reads, { ...readChatRead(read), at: Date.now() }].slice(-READS_KEPT);
        else if (Date.now() - sent.sentAt > CHAT_TIMING.totalLimitMs)
          throw new StepFailed(said("{label}'s page stopped answering", { label: this.#target.label }));
        const { state, reason } = answerProgress(reads, sent);
        if (state !== before) this.#log(`${state}: ${fillPlaceholders(reason)}`);
        before = state;
        if (state === 'failed') throw new StepFailed(reason);
        const newest = reads.at(-1);
        if (state === 'done' && newest) return this.#collectWhole(newest);
        await this.#pause(CHAT_TIMING.pollMs);
      }
    });
  }

  /** The page may draw only the part of a long answer that is in view. */
  async #collectWhole(read: TimedRead): Promise<TimedRead> {
    if (read.kind !== 'text') return read;
    const whole = await this.#tolerate('collecting the whole answer', () => this.#chat('collect'), true);
    return fullestAnswer(read, whole ? readChatRead(whole) : null);
  }

  async #confirmShort(answer: TimedRead, sent: SentQuestion): Promise<TimedRead> {
    if (answer.kind !== 'text' || !suspiciouslyShort(answer.markdown)) return answer;
    await this.#pause(CHAT_TIMING.recheckMs);
    const words = said("Checking {label}'s answer is complete", { label: this.#target.label });
    const again = await this.#tolerate('reading again', () => this.#awaitAnswer(sent, words), true);
    const isLonger = again?.kind === 'text' && again.markdown.trim().length > answer.markdown.trim().length;
    return isLonger ? again : answer;
  }

  async #copyWhole({ kind, markdown }: TimedRead) {
    if (kind !== 'text') return { markdown, via: 'page' as const };
    const { site } = this.#target;
    const { ok, result, error = '' } = await this.#command('chat.copy', { tabId: this.#tabId, site }, 15_000);
    if (!ok && helperLacksCopy(error)) this.#helperOutdated = true;
    const { copied, text, reason } = asRecord(result);
    const isCopied = ok && copied === true && typeof text === 'string';
    if (!isCopied) this.#log(`the copy button gave nothing: ${error || asString(reason, '?')}`);
    return pickAnswer(markdown, isCopied ? text : null);
  }

  /** Asks for the rest of an answer that the site cut off. Whatever becomes of it, the first part stays. */
  async #continue(): Promise<boolean> {
    const { label } = this.#target;
    try {
      const sent = await this.#sendChecked(
        CONTINUE_CUT_PROMPT,
        said('Asking {label} to finish its answer', { label }),
      );
      const rest = await this.#awaitAnswer(sent, said("Waiting for the rest of {label}'s answer", { label }));
      if (answerVerdict(rest) === 'not-text') return false;
      this.#keepRound(cleanAnswer((await this.#copyWhole(rest)).markdown));
    } catch (error) {
      if (error instanceof Cancelled) {
        this.#stopAnswer();
        return true;
      }
      this.#log(`the rest did not come: ${errorMessage(error)}`);
    }
    return false;
  }

  #keepRound(markdown: string): void {
    const round = { round: this.#rounds.length + 1, markdown, elapsedMs: Date.now() - this.#startedAt };
    this.#rounds.push(round);
    try {
      this.#options.onRound(round);
    } catch (error) {
      this.#log(`could not save part ${round.round}: ${errorMessage(error)}`);
    }
  }

  async #probe(): Promise<ChatProbe> {
    return readChatProbe(await this.#chat('probe'));
  }

  async #chat(action: ChatAction, args: UnknownRecord = {}): Promise<unknown> {
    const params = { tabId: this.#tabId, action, site: this.#target.site, args };
    const answer = await this.#command('chat.run', params, ACTION_MS[action] ?? COMMAND_MS);
    if (!answer.ok) throw failureOf(answer.error, said('{action} did not answer', { action }));
    return answer.result ?? {};
  }

  async #command(name: string, params: UnknownRecord, timeoutMs: number): Promise<CommandResult> {
    this.#checkCancel();
    const answer = await this.#options.command(name, params, timeoutMs);
    this.#checkCancel();
    return answer;
  }

  /** Null when it failed. A helper that is too old fails everything, unless that is put up with as well. */
  async #tolerate<T>(what: string, work: () => Promise<T>, evenWhenStale = false): Promise<T | null> {
    try {
      return await work();
    } catch (error) {
      if (error instanceof Cancelled || (error instanceof StaleHelper && !evenWhenStale)) throw error;
      this.#log(`${what} failed: ${errorMessage(error)}`);
      return null;
    }
  }

  async #step<T>(words: Said, work: () => Promise<T>): Promise<T> {
    this.#checkCancel();
    const finish = this.#options.step(words);
    try {
      const value = await work();
      finish(true);
      return value;
    } catch (error) {
      finish(false, error instanceof Cancelled ? 'Stopped' : errorMessage(error));
      throw error;
    }
  }

  async #pause(ms: number): Promise<void> {
    this.#checkCancel();
    // It ends early when the signal fires, which the check below then sees.
    await sleep(ms, this.#options.signal).catch(() => {});
    this.#checkCancel();
  }

  #checkCancel(): void {
    if (this.#options.signal.aborted) throw new Cancelled();
  }

  /** Nobody waits for it. */
  #stopAnswer(): void {
    if (!this.#tabId) return;
    const params = { tabId: this.#tabId, action: 'stop', site: this.#target.site, args: {} };
    void this.#options.command('chat.run', params, ACTION_MS.stop ?? COMMAND_MS);
  }

  #outdated(): { helperOutdated?: true } {
    return this.#helperOutdated ? { helperOutdated: true } : {};
  }

  #log(line: string): void {
    this.#options.log(`${this.#target.site}: ${line}`);
  }
}

function failureOf(error: string | undefined, otherwise: Said): StepFailed {
  return error && isStaleExtension(error)
    ? new StaleHelper(STALE_EXTENSION_MESSAGE)
    : new StepFailed(error || otherwise);
}

function signedOutDetail({ signedOutUrl, loginControls }: ChatProbe): string {
  if (signedOutUrl) return 'it opened its sign-in page';
  const shown = loginControls.slice(0, 2).map((control) => `"${control}"`);
  return `the page shows ${shown.join(' and ')}`;
}

function viaOf({ answerVia, bodyVia, streamingVia }: TimedRead, picked: 'copy' | 'page'): string {
  const kept = picked === 'copy' ? "copy button's text" : 'page read';
  return `answer ${answerVia ?? '?'} → ${bodyVia ?? '?'}, streaming by ${streamingVia ?? 'text settling'}, kept the ${kept}`;
}

/** Never rejects: whatever happens is told by the reply's status. */
export function askAssistant(
  target: AssistantTarget,
  question: string,
  options: AssistantDriveOptions,
): Promise<AssistantReply> {
  return new Drive(target, options).run(question);
}
