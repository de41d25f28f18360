// Reads a streamed chat completion: server-sent events, each with a piece of the answer.
import { asRecord, asString, parseJson } from '../../../../shared/basics/records.ts';
import { firstChoice } from '../../../core/routes/chat-answer.ts';

const DATA_PREFIX = 'data:';

/** A last line that the stream did not finish is not read. */
async function* payloadsOf(body: ReadableStream<Uint8Array>): AsyncGenerator<string> {
  const decoder = new TextDecoder();
  let unfinished = '';
  for await (const bytes of body) {
    const lines = (unfinished + decoder.decode(bytes, { stream: true })).split('\n');
    unfinished = lines.pop() ?? '';
    for (const line of lines) {
      if (line.trim().startsWith(DATA_PREFIX)) yield line.trim().slice(DATA_PREFIX.length).trim();
    }
  }
}

export class AnswerStream {
  #sawEnd = false;
  #finishReason = '';

  /** Whether the model finished its answer. Also holds when the connection broke just after that. */
  get complete(): boolean {
    return this.#finishReason !== 'length' && (this.#sawEnd || this.#finishReason === 'stop');
  }

  /** The non-empty pieces. A broken connection ends them like any other end. */
  async *pieces(body: ReadableStream<Uint8Array>): AsyncGenerator<string> {
    try {
      for await (const payload of payloadsOf(body)) {
        if (payload === '[DONE]') {
          this.#sawEnd = true;
          return;
        }
        const choice = firstChoice(parseJson(payload));
        this.#finishReason = asString(choice.finish_reason) || this.#finishReason;
        const piece = asString(asRecord(choice.delta).content);
        if (piece) yield piece;
      }
    } catch {
      // `complete` says whether enough had arrived.
    }
  }
}
