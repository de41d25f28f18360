// The questions that one write-up asks its model. A provider that stays silent would keep each of them waiting in turn. So
// once a question gets no answer, a small one finds out whether the model answers at all, and the others are left out if not.
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { askJson } from '../../../core/routes/ask-json.ts';
import type { WrapInput } from '../slots.ts';

export type AskJson = typeof askJson;

const WAITING = said('The language model has not answered yet');
const WAITING_AFTER_MS = 15 * SECOND_MS;

const SMALL = { system: 'Answer with the JSON {"ready": true} and nothing else.', user: 'Are you ready?' };
/** A model that is slow with a transcript still has this ready in time. */
const SMALL_LIMIT_MS = 20 * SECOND_MS;

export class WriteUpQuestions {
  readonly #input: Pick<WrapInput, 'signal' | 'progress'>;
  #status: Sayable = '';
  #isAway = false;
  #problem: Sayable | undefined;

  constructor(input: Pick<WrapInput, 'signal' | 'progress'>) {
    this.#input = input;
  }

  /** The model was away for one of the questions, and for all that came after it. */
  get isAway(): boolean {
    return this.#isAway;
  }

  /** Why it did not answer. */
  get problem(): Sayable | undefined {
    return this.#problem;
  }

  readonly progress = (status: Sayable): void => {
    this.#status = status;
    this.#input.progress(status);
  };

  readonly ask: AskJson = async (system, user, options) => {
    if (this.#isAway) return null;
    const answer = await this.#sayingThatItWaits(() => this.#ask(system, user, options));
    if (answer !== null || this.#input.signal.aborted) return answer;
    const small = { label: 'ready', deadlineMs: SMALL_LIMIT_MS };
    this.#isAway = (await this.#ask(SMALL.system, SMALL.user, small)) === null;
    return null;
  };

  #ask(...[system, user, options]: Parameters<AskJson>): Promise<unknown> {
    const onProblem = (sentence: Sayable) => {
      this.#problem = sentence;
      options?.onProblem?.(sentence);
    };
    return askJson(system, user, { ...options, signal: this.#input.signal, onProblem });
  }

  async #sayingThatItWaits(ask: () => Promise<unknown>): Promise<unknown> {
    let isSaid = false;
    const timer: Timer = setTimeout(() => {
      isSaid = true;
      this.#input.progress(WAITING);
    }, WAITING_AFTER_MS);
    const answer = await ask();
    clearTimeout(timer);
    if (isSaid && answer !== null) this.#input.progress(this.#status);
    return answer;
  }
}
