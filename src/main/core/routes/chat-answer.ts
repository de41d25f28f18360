// Reading the answer of a chat route, which has the shape of an OpenAI chat completion.
import { asList, asRecord, asString, type UnknownRecord } from '../../../shared/basics/records.ts';

/** Of a whole answer or of one streamed event. Empty when there is none. */
export function firstChoice(answer: unknown): UnknownRecord {
  return asRecord(asList(asRecord(answer).choices)[0]);
}

export function replyText(answer: unknown): string {
  return asString(asRecord(firstChoice(answer).message).content);
}

export interface Completion {
  content: string;
  /** The token cap ended the answer, so its end is missing. */
  cutOff: boolean;
  /** The model that answered, which need not be the one that was asked for. */
  model?: string;
}

/** Of a whole answer or of one streamed event. */
export function isCutOff(answer: unknown): boolean {
  return firstChoice(answer).finish_reason === 'length';
}

export function completionOf(answer: unknown): Completion {
  return {
    content: replyText(answer),
    cutOff: isCutOff(answer),
    model: asString(asRecord(answer).model),
  };
}
