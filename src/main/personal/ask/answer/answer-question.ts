// Answers one question from everything that the program holds about the user, with citations that were checked.
import { randomUUID } from 'node:crypto';
import type { AskReply, AskTurn } from '../../../../shared/ask/records.ts';
import { type AskService, SERVICE_LABELS } from '../../../../shared/ask/services.ts';
import { asRecord, asTrimmed } from '../../../../shared/basics/records.ts';
import type { Sayable } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { trimOffers } from '../../../agent/reasoning/outcome/offers.ts';
import { logger } from '../../../core/log/logger.ts';
import { type DateRange, parseDateRange } from '../../index/question/date-range.ts';
import { looksHard } from '../../index/question/services.ts';
import type { AppPassage } from '../apps/passages.ts';
import { type AppSearchPlan, type AskModel, planFor } from '../apps/plan.ts';
import type { AskMaterial, AskSources, MaterialRequest } from '../material/ask-sources.ts';
import { retrieve } from '../material/from-records.ts';
import { aboutTheUser } from '../material/memory.ts';
import {
  type AskRetrieval,
  type RetrievalQuestion,
  retrieveFromGraph,
  withStudyMemory,
} from '../material/retrieval.ts';
import { withMeetings } from '../material/with-meetings.ts';
import { answerFound, checkCitations, notFound, withoutCitations } from './citations.ts';
import { cutOffAnswer } from './drafts.ts';
import { type AskExchange, followUpContext } from './history.ts';
import { inventoryLine, inventoryOf, localSources } from './inventory.ts';
import { type AskListeners, AskProgress } from './progress.ts';
import { askBody, askSystem, type PromptMode } from './prompt.ts';

const log = logger('meet:ask');

export const MAX_QUESTION = 2000;
const MAX_SEARCH = 200;
const SHOWN_SEARCH = 60;
const ANSWER_TOKENS = 1600;

const NOTHING_ASKED = 'Ask something first.';
const SERVER_BEHIND =
  "Dorvane's server needs an update before it can answer. Your question is still here — try again a little later.";
const NO_ANSWER =
  "Dorvane couldn't get an answer just now. Your question is still here — ask it again in a moment.";

export interface AskOptions extends AskListeners {
  now?: Date;
  /** Answer from that meeting alone. */
  scope?: string;
  history?: readonly AskExchange[];
  connected?: readonly AskService[];
  searchConnected?(plan: AppSearchPlan, range: DateRange | null, signal?: AbortSignal): Promise<AppPassage[]>;
  studyMode?: boolean;
  /** A message that asks for work is given back as `isTask`. */
  mayBeTask?: boolean;
  signal?: AbortSignal;
}

/** With `isTask` there is no answer, and nothing went wrong. */
export type Answered = AskReply & { isTask?: true };

export function questionTurn(text: string, at = new Date()): AskTurn {
  return { id: randomUUID(), role: 'user', text: text.trim(), citations: [], at: at.toISOString() };
}

const refused = (message: Sayable): AskReply => ({ ok: false, message, answer: null });

/** What the model was told to answer. */
interface ModelAnswer {
  answer: string;
  found: boolean | undefined;
  /** Words for the one extra look. */
  search: string;
  /** A meeting that it wants to read whole. */
  meeting: string;
  task: boolean;
}

function readReply(reply: unknown): ModelAnswer {
  const { answer, found, search, meeting, task } = asRecord(reply);
  return {
    answer: asTrimmed(answer),
    found: typeof found === 'boolean' ? found : undefined,
    search: cutText(asTrimmed(search), MAX_SEARCH),
    meeting: asTrimmed(meeting),
    task: task === true,
  };
}

interface GivenMaterial {
  inventory: string;
  page: string;
  isLast?: boolean;
}

interface ModelReply {
  reply: unknown;
  /** The server does not know the prompt. */
  promptsMissing: boolean;
}

/** One question on its way to its answer. */
class Inquiry {
  readonly #startedAt = Date.now();
  readonly #now: Date;
  readonly #history: readonly AskExchange[];
  readonly #connected: readonly AskService[];
  readonly #hard: boolean;
  readonly #asked: Omit<RetrievalQuestion, 'external'>;
  #plan: AppSearchPlan = { services: [], query: '', gmail: '', hard: false, by: 'none' };
  #external: AppPassage[] = [];
  #material: AskMaterial | null = null;
  /** Why the provider does not answer. */
  #problem: Sayable = '';

  readonly question: string;
  readonly sources: AskSources;
  readonly askModel: AskModel;
  readonly options: AskOptions;

  constructor(question: string, sources: AskSources, askModel: AskModel, options: AskOptions) {
    this.question = question;
    this.sources = sources;
    this.askModel = askModel;
    this.options = options;
    const { now = new Date(), history = [], scope, connected = [] } = options;
    this.#now = now;
    this.#history = history;
    this.#connected = scope ? [] : connected;
    this.#hard = !scope && looksHard(question);
    this.#asked = { question, now, ...followUpContext(question, history) };
  }

  get #mode(): PromptMode {
    return this.#material ? 'index' : 'records';
  }

  get #isStopped(): boolean {
    return this.options.signal?.aborted === true;
  }

  async answer(): Promise<Answered> {
    const { scope } = this.options;
    const inventory = await inventoryOf(this.sources, this.#connected);
    const local = localSources(inventory, scope !== undefined);
    const progress = new AskProgress([...local, ...this.#connected], this.options);

    // The index is searched while the apps are chosen and read.
    const searching = this.#searchIndex(progress);
    await this.#readApps(progress, local);
    if (this.#isStopped) return refused('');
    this.#material = await searching;
    if (this.#isStopped) return refused('');
    this.#showOtherSources(progress);

    const retrieval = await this.#retrieve();
    const given = { inventory: scope ? '' : inventoryLine(inventory), page: retrieval.page };
    const { reply, promptsMissing } = await this.#askWithKnownPrompts(given, progress);
    if (this.#isStopped) return refused('');
    if (!reply) return refused(promptsMissing ? SERVER_BEHIND : this.#problem || NO_ANSWER);

    const read = readReply(reply);
    if (this.options.mayBeTask && read.task && !read.answer) return { ...refused(''), isTask: true };
    const wantsMore = !read.answer && (read.search || read.meeting);
    if (!wantsMore) return this.#finish(read, retrieval, progress, inventory);
    const endLook = read.search
      ? progress.begin('Looking again for “{words}”', { words: cutText(read.search, SHOWN_SEARCH) })
      : progress.begin('Reading one meeting further');
    const more = await this.#lookAgain(read, retrieval);
    const again = await this.#ask(
      'ask-again',
      this.#mode,
      { ...given, page: more.page, isLast: true },
      progress,
    );
    if (this.#isStopped) return refused('');
    endLook();
    return this.#finish(readReply(again.reply), more, progress, inventory);
  }

  /** A server that is behind may know the oldest prompt alone. */
  async #askWithKnownPrompts(given: GivenMaterial, progress: AskProgress): Promise<ModelReply> {
    const first = await this.#ask('ask', this.#mode, given, progress);
    if (first.reply || !first.promptsMissing || this.#isStopped) return first;
    return this.#ask('ask-v1', 'oldest', given, progress);
  }

  async #ask(
    label: string,
    mode: PromptMode,
    given: GivenMaterial,
    progress: AskProgress,
  ): Promise<ModelReply> {
    const { scope, studyMode, mayBeTask = false, signal, onDraft } = this.options;
    let promptsMissing = false;
    const reply = await this.askModel(
      askSystem(this.#now, {
        mode,
        aboutMeeting: scope !== undefined,
        study: studyMode === true,
        mayBeTask: mayBeTask && !given.isLast,
      }),
      askBody({
        history: this.#history,
        question: this.question,
        isLast: false,
        ...given,
      }),
      {
        label,
        maxTokens: ANSWER_TOKENS,
        signal,
        ...(onDraft && { onText: progress.takeReply }),
        salvage: cutOffAnswer,
        onPromptsMissing: () => (promptsMissing = true),
        onProblem: (sentence) => (this.#problem = sentence),
      },
    );
    return { reply, promptsMissing };
  }

  /** Null when the index has nothing. */
  async #search(more: Partial<MaterialRequest> = {}): Promise<AskMaterial | null> {
    const { question, context, now } = this.#asked;
    try {
      const found = await this.sources.graph?.({ question, context, now, hard: this.#hard, ...more });
      return found && found.passages.size > 0 ? found : null;
    } catch {
      return null;
    }
  }

  async #searchIndex(progress: AskProgress): Promise<AskMaterial | null> {
    if (this.options.scope || !this.sources.graph) return null;
    const end = progress.begin("Searching your meetings, notes and what you've said");
    const material = await this.#search();
    const count = material?.passages.size ?? 0;
    if (count === 0) end({ label: 'Nothing matching in your own records' });
    else if (count === 1) end({ label: 'Found 1 thing' });
    else end({ label: 'Found {count} things', params: { count } });
    return material;
  }

  async #readApps(progress: AskProgress, local: ReturnType<typeof localSources>) {
    const { searchConnected, signal } = this.options;
    if (this.#connected.length === 0 || !searchConnected) return;
    const { question, context, carry } = this.#asked;
    const endChoice = progress.begin('Choosing which apps to look in');
    this.#plan = await planFor(question, this.#connected, {
      askModel: this.askModel,
      now: this.#now,
      signal,
      context,
    });
    progress.lookIn([...local, ...this.#plan.services]);
    endChoice();
    if (this.#plan.services.length === 0 || this.#isStopped) return;

    const steps = this.#plan.services.map((service) => {
      const app = SERVICE_LABELS[service];
      return { service, app, end: progress.begin('Reading your {app}', { app }) };
    });
    const range = parseDateRange(question, this.#now) ?? (carry ? parseDateRange(context, this.#now) : null);
    try {
      this.#external = await searchConnected(this.#plan, range, signal);
    } catch (error) {
      log.warn('the connected apps could not be read — answering without them:', error);
    }
    for (const { service, app, end } of steps) {
      const count = this.#external.filter((item) => item.service === service).length;
      end(
        count > 0
          ? { label: 'Found {count} in {app}', params: { count, app } }
          : { label: 'Nothing in {app}', params: { app } },
      );
    }
  }

  #showOtherSources(progress: AskProgress): void {
    const { scope } = this.options;
    if (!this.#material) progress.begin(scope ? 'Reading this meeting' : 'Reading your meetings and notes')();
    const readsMemory = !this.#material || aboutTheUser(this.question);
    if (!scope && this.sources.memory && readsMemory)
      progress.begin('Checking what Dorvane remembers about you')();
  }

  async #retrieve(more: { extraQuery?: string; extraMeetingId?: string } = {}): Promise<AskRetrieval> {
    const { scope, studyMode } = this.options;
    const asked = { ...this.#asked, external: this.#external };
    const found = this.#material && retrieveFromGraph(this.#material, this.sources, asked);
    const retrieval = found
      ? await withMeetings(found, this.sources, asked, more.extraMeetingId)
      : await retrieve(this.sources, { ...asked, ...more, scope });
    return studyMode && !scope ? withStudyMemory(retrieval, this.sources, this.question) : retrieval;
  }

  async #lookAgain({ search, meeting }: ModelAnswer, before: AskRetrieval): Promise<AskRetrieval> {
    const meetingId = meeting.split('@', 1)[0];
    const more = { extraQuery: search, ...(meetingId && { meetingId }) };
    // Where the question's own words found nothing, others may.
    const found = this.options.scope ? null : await this.#search(more);
    this.#material = found ?? this.#material;
    if (this.#material) return this.#retrieve({ extraMeetingId: meetingId });
    const extraMeetingId = before.listed.includes(meeting) ? meeting : undefined;
    return this.#retrieve({ extraQuery: search, extraMeetingId });
  }

  #finish(
    { answer, found: saysFound }: ModelAnswer,
    retrieval: AskRetrieval,
    progress: AskProgress,
    inventory: AskTurn['nothing'],
  ): AskReply {
    const aboutMeeting = this.options.scope !== undefined;
    const nothing = notFound(this.question, aboutMeeting);
    const earlier = this.#history.map((exchange) => exchange.answer);
    const text = answer ? trimOffers(answer, earlier, 0) : nothing;
    progress.endWriting();

    const found = answer !== '' && answerFound(saysFound, text);
    const checked = found
      ? checkCitations(text, retrieval.passages)
      : { text: withoutCitations(text), citations: [], dropped: 0 };
    if (checked.dropped > 0) log.info(`dropped ${checked.dropped} citation(s) that pointed at nothing shown`);
    this.#report(retrieval, checked.citations, found);
    const { steps } = progress;
    return {
      ok: true,
      message: '',
      answer: {
        id: randomUUID(),
        role: 'assistant',
        text: checked.text || nothing,
        citations: checked.citations,
        at: this.#now.toISOString(),
        ...(checked.dropped > 0 && { dropped: checked.dropped }),
        ...(!found && !aboutMeeting && { nothing: inventory }),
        ...(steps.length > 0 && { work: { ms: Date.now() - this.#startedAt, steps } }),
      },
    };
  }

  /** Counts alone: neither the question nor the answer reaches the log. */
  #report(retrieval: AskRetrieval, cited: AskTurn['citations'], found: boolean): void {
    const { scope } = this.options;
    const { context, carry } = this.#asked;
    const { passages, scanned, range } = retrieval;
    const kinds = [...Map.groupBy(cited, ({ kind }) => kind)].map(
      ([kind, { length }]) => `${length} ${kind}`,
    );
    const material = this.#material;
    const facts = [
      scope ? `about ${scope}` : 'across everything',
      material
        ? `${scanned} candidate(s), ~${material.packTokens} tokens in ${material.ms}ms`
        : `${scanned} meeting(s) read`,
      `${passages.size} passage(s) shown`,
      `${cited.length} citation(s)${kinds.length > 0 ? ` (${kinds.join(', ')})` : ''}`,
      range?.label,
      !scope && `apps by ${this.#plan.by}: ${this.#plan.services.join(', ') || 'none'}`,
      !scope && `${this.#external.length} app item(s)`,
      context && (carry ? 'follow-up, carried' : 'follow-up'),
      found ? 'found' : 'nothing found',
      `${Date.now() - this.#startedAt}ms`,
    ];
    log.info(facts.filter(Boolean).join(' · '));
  }
}

/** `askModel` is asked for JSON. What it, the meetings or the Wraps throw reaches the caller. */
export async function answerQuestion(
  asked: string,
  sources: AskSources,
  askModel: AskModel,
  options: AskOptions = {},
): Promise<Answered> {
  const question = cutText(asked.trim(), MAX_QUESTION);
  if (!question) return refused(NOTHING_ASKED);
  return new Inquiry(question, sources, askModel, options).answer();
}
