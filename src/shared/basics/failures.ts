// Failures that are expected, with the sentence that tells the user of them.
import { fillPlaceholders, said, type Sayable } from '../language/said.ts';
import { errorMessage } from './errors.ts';
import { plainTrouble } from './plain-trouble.ts';
import { asRecord } from './records.ts';

/** An error whose message is a sentence for the user. An error loses its values on the way to a page: see `orFailed`. */
export class SaidError extends Error {
  readonly said: Sayable;

  constructor(sentence: Sayable, options?: ErrorOptions) {
    super(fillPlaceholders(sentence), options);
    this.said = sentence;
  }
}

/** What a page is told when a call did not work. */
export interface FailedResult {
  ok: false;
  message: Sayable;
}

export function isFailedResult(value: unknown): value is FailedResult {
  const { ok, message } = asRecord(value);
  return ok === false && Boolean(message);
}

/** The answer of a call that went well. Throws what the user is to hear of one that did not. */
export function answerOf<Answer>(answer: Answer | FailedResult): Answer {
  if (isFailedResult(answer)) throw new SaidError(answer.message);
  return answer;
}

/** What a `catch` caught, for the user. */
export function sentenceOf(error: unknown): Sayable {
  const sentence = error instanceof SaidError ? error.said : errorMessage(error);
  return typeof sentence === 'string' ? plainTrouble(sentence) : sentence;
}

/** What a handler answers its page. */
export async function orFailed<Answer>(work: () => Promise<Answer>): Promise<Answer | FailedResult> {
  try {
    return await work();
  } catch (error) {
    return { ok: false, message: sentenceOf(error) || said("That didn't work. Try again.") };
  }
}
