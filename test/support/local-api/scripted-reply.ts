// What the scripted provider can be told to answer, and how each answer goes on the wire.
import { once } from 'node:events';
import type { ServerResponse } from 'node:http';
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import { sleep } from '../../../src/shared/basics/time.ts';

export interface ScriptedReply {
  /** The answer. Streamed word by word when the call asks for a stream. */
  text?: string;
  /** The answer, as the JSON text of this value. */
  json?: unknown;
  /** The answer, in exactly these pieces. An async generator lets the test release them one at a time. */
  chunks?: Iterable<string> | AsyncIterable<string>;
  reasoning?: string;
  finishReason?: string;
  usage?: UnknownRecord;
  /** Laid over the JSON answer: a transcription's `language` and `segments`, for example. */
  fields?: UnknownRecord;

  /** Nothing is sent until this settles. */
  after?: Promise<unknown>;
  delayMs?: number;
  chunkDelayMs?: number;
  /** After the chunks, if any, "stall" stays silent for ever and "cut" breaks the connection. */
  ending?: 'stall' | 'cut';

  /** A fault. Its body is `body`, else an error whose message is `text`. */
  status?: number;
  /** Sent as it stands, in place of all the above. With an `ending`, it is the start of a longer body. */
  body?: string;
  headers?: Record<string, string>;
}

const USAGE = { prompt_tokens: 100, completion_tokens: 20, total_tokens: 120 };

async function* chunksOf(reply: ScriptedReply): AsyncGenerator<string> {
  const text = reply.json === undefined ? (reply.text ?? '') : JSON.stringify(reply.json);
  for await (const chunk of reply.chunks ?? text.match(/\s*\S+\s*|\s+/g) ?? []) {
    yield chunk;
    if (reply.chunkDelayMs) await sleep(reply.chunkDelayMs);
  }
}

function endBadly(reply: ScriptedReply, response: ServerResponse): void {
  if (reply.ending === 'cut') response.socket?.end();
}

/** For a call that asked for no stream. `shape` wraps the answer's text in the route's JSON. */
export async function sendWhole(
  reply: ScriptedReply,
  response: ServerResponse,
  shape: (text: string) => UnknownRecord,
): Promise<void> {
  const text = (await Array.fromAsync(chunksOf(reply))).join('');
  if (reply.ending && reply.body === undefined) return endBadly(reply, response);
  const status = reply.status ?? 200;
  const answer = status < 300 ? { ...shape(text), ...reply.fields } : { error: { message: text } };
  response.writeHead(status, { 'content-type': 'application/json', ...reply.headers });
  if (reply.ending) return void response.write(reply.body, () => endBadly(reply, response));
  response.end(reply.body ?? JSON.stringify(answer));
}

export function completion(reply: ScriptedReply, model: string, content: string): UnknownRecord {
  const message = { role: 'assistant', content, reasoning_content: reply.reasoning };
  const choices = [{ index: 0, message, finish_reason: reply.finishReason ?? 'stop' }];
  return { object: 'chat.completion', model, choices, usage: reply.usage ?? USAGE };
}

export function transcription(text: string): UnknownRecord {
  const confident = { avg_logprob: -0.1, no_speech_prob: 0.01, compression_ratio: 1.2 };
  const language = /\p{Script=Arabic}/u.test(text) ? 'arabic' : 'english';
  return {
    text,
    language,
    duration: 2,
    segments: text ? [{ id: 0, start: 0, end: 2, text, ...confident }] : [],
  };
}

export async function sendStream(
  reply: ScriptedReply,
  response: ServerResponse,
  model: string,
): Promise<void> {
  /** Says whether more can follow at once. */
  function send(delta: UnknownRecord, finishReason: string | null = null, usage?: UnknownRecord): boolean {
    if (!response.headersSent)
      response.writeHead(200, { 'content-type': 'text/event-stream', ...reply.headers });
    const choices = [{ index: 0, delta, finish_reason: finishReason }];
    return response.write(
      `data: ${JSON.stringify({ object: 'chat.completion.chunk', model, choices, usage })}\n\n`,
    );
  }

  const closed = once(response, 'close');
  if (reply.reasoning) send({ reasoning_content: reply.reasoning });
  for await (const content of chunksOf(reply)) {
    if (response.destroyed) return;
    // Not every system sends thousands of small pieces in one go.
    if (!send({ content })) await Promise.race([once(response, 'drain'), closed]);
  }
  if (reply.ending) return void setImmediate(() => endBadly(reply, response));
  send({}, reply.finishReason ?? 'stop', reply.usage ?? USAGE);
  response.end('data: [DONE]\n\n');
}
