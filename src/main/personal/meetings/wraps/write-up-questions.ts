// The questions that one write-up asks its model. A provider that stays silent would keep each of them waiting in turn, so
// after two in a row that it did not answer, the others are left out. They are asked when the meeting is written up again,
// and none that was answered is asked, and paid for, a second time.
import { NO_MODEL } from '../../../../shared/agent/tasks/run-answer.ts';
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { askJson, type AskJsonOptions } from '../../../core/routes/ask-json.ts';
import { ASK } from '../../../core/routes/ask-policies.ts';
import type { WrapInput } from '../slots.ts';

interface WriteUpOptions extends AskJsonOptions {
  /** By which the answer is found again, where what else is told with the question may differ by then. */
  keepAs?: string;
}

export type AskJson = (system: string, user: string, options?: WriteUpOptions) => Promise<unknown>;

const WAITING = said('The language model has not answered yet');
const WAITING_AFTER_MS = 15 * SECOND_MS;
const AWAY_FROM = 2;

export class WriteUpQuestions {
  readonly #input: Pick<WrapInput, 'signal' | 'progress'>;
  readonly #given: Map<string, unknown>;
  #status: Sayable = '';
  #silences = 0;
  #silentWhy: Sayable = NO_MODEL;
  #problem: Sayable | undefined;

  /** `given` holds the answers of earlier write-ups by their questions, and gets those of this one. */
  constructor(input: Pick<WrapInput, 'signal' | 'progress'>, given: Map<string, unknown>) {
    this.#input = input;
    this.#given = given;
  }

  /** Why the provider did not answer something, which it may do later. */
  get problem(): Sayable | undefined {
    return this.#problem;
  }

  /** What was asked so far can do without an answer. */
  forgetProblem(): void {
    this.#problem = undefined;
  }

  readonly progress = (status: Sayable): void => {
    this.#status = status;
    this.#input.progress(status);
  };

  readonly ask: AskJson = async (system, user, { keepAs = `${system}\n${user}`, ...options } = {}) => {
    const answer = this.#given.get(keepAs) ?? (await this.#ask(system, user, options));
    if (answer !== null) this.#given.set(keepAs, answer);
    return answer;
  };

  async #ask(system: string, user: string, options: AskJsonOptions): Promise<unknown> {
    let hasReplied = false;
    let why: Sayable = NO_MODEL;
    const isAway = this.#silences >= AWAY_FROM;
    const answer = isAway
      ? null
      : await this.#sayingThatItWaits((onText) =>
          askJson(system, user, {
            ...options,
            onText,
            policy: ASK.writeUp,
            signal: this.#input.signal,
            onReply: () => (hasReplied = true),
            onProblem: (sentence) => (why = sentence),
          }),
        );
    if (answer !== null || hasReplied) this.#silences = 0;
    else {
      this.#silences++;
      if (!isAway) this.#silentWhy = why;
      this.#problem = this.#silentWhy;
    }
    return answer;
  }

  async #sayingThatItWaits(ask: (onText: () => void) => Promise<unknown>): Promise<unknown> {
    let isSaid = false;
    const timer: Timer = setTimeout(() => {
      isSaid = true;
      this.#input.progress(WAITING);
    }, WAITING_AFTER_MS);
    return ask(() => {
      clearTimeout(timer);
      if (isSaid) this.#input.progress(this.#status);
      isSaid = false;
    }).finally(() => clearTimeout(timer));
  }
}
