// An OpenAI-compatible provider that says what a test tells it to, and records what it was sent.
import type { IncomingHttpHeaders, IncomingMessage, ServerResponse } from 'node:http';
import { buffer } from 'node:stream/consumers';
import {
  asList,
  asRecord,
  asString,
  parseJson,
  type UnknownRecord,
} from '../../../src/shared/basics/records.ts';
import { sleep } from '../../../src/shared/basics/time.ts';
import { serveOnLoopback } from './loopback-server.ts';
import { completion, type ScriptedReply, sendStream, sendWhole, transcription } from './scripted-reply.ts';

export const PROVIDER_KEY = 'scripted-provider-key';

interface Call {
  headers: IncomingHttpHeaders;
  model: string;
  /** The caller hung up before the answer was complete. */
  aborted: boolean;
}

export interface ChatCall extends Call {
  body: UnknownRecord;
  /** Each message's text, with its prompts expanded and its images left out. */
  messages: { role: string; text: string }[];
  system: string;
  /** The last user message. */
  user: string;
}

export interface SpeechCall extends Call {
  /** The form's text parts: `language`, `prompt` and so on. */
  fields: Record<string, string>;
  audio: Buffer;
  fileName: string;
}

type Answer = string | ScriptedReply;
type Script<Kind> = Answer | ((call: Kind) => Answer | Promise<Answer>);

/** One route of the provider. A call that nothing was scripted for is refused with 400. */
class Scripted<Kind> {
  readonly calls: Kind[] = [];
  readonly #queue: Script<Kind>[] = [];
  readonly #rules: { matches: (call: Kind) => boolean; script: Script<Kind> }[] = [];
  #otherwise: Script<Kind> = { status: 400, text: 'The test scripted no answer for this call.' };

  /** Answers the next calls, one each. */
  next(...scripts: Script<Kind>[]): void {
    this.#queue.push(...scripts);
  }

  /** What a test that failed has left unanswered is not for the next one. */
  forgetNext(): void {
    this.#queue.length = 0;
  }

  /** Answers every call that matches, without using up the queue: for side calls such as a classifier's. */
  when(matches: (call: Kind) => boolean, script: Script<Kind>): void {
    this.#rules.unshift({ matches, script });
  }

  /** Answers every call once the queue is empty. */
  always(script: Script<Kind>): void {
    this.#otherwise = script;
  }

  async take(call: Kind): Promise<ScriptedReply> {
    this.calls.push(call);
    const script =
      this.#rules.find(({ matches }) => matches(call))?.script ?? this.#queue.shift() ?? this.#otherwise;
    const answer = typeof script === 'function' ? await script(call) : script;
    const reply = typeof answer === 'string' ? { text: answer } : answer;
    await reply.after;
    if (reply.delayMs) await sleep(reply.delayMs);
    return reply;
  }
}

export interface ScriptedProvider {
  /** The base address, as `DORVANE_LLM_URL` and `DORVANE_ASR_URL` take it. */
  url: string;
  chat: Scripted<ChatCall>;
  speech: Scripted<SpeechCall>;
  /** What it lists. Without any it has no list, as some providers. */
  models: string[];
  close(): Promise<void>;
}

function textOf(content: unknown): string {
  return typeof content === 'string'
    ? content
    : asList(content)
        .map((part) => asString(asRecord(part).text))
        .join('');
}

function readChatCall(headers: IncomingHttpHeaders, bytes: Buffer): ChatCall {
  const body = asRecord(parseJson(bytes.toString()));
  const messages = asList(body.messages)
    .map(asRecord)
    .map(({ role, content }) => ({ role: asString(role), text: textOf(content) }));
  const system = messages.find(({ role }) => role === 'system')?.text ?? '';
  const user = messages.findLast(({ role }) => role === 'user')?.text ?? '';
  return { headers, model: asString(body.model), aborted: false, body, messages, system, user };
}

export async function readSpeechCall(headers: IncomingHttpHeaders, bytes: Buffer): Promise<SpeechCall> {
  const type = { 'content-type': headers['content-type'] ?? '' };
  const form = await new Response(new Uint8Array(bytes), { headers: type }).formData();
  const fields: Record<string, string> = {};
  for (const [name, value] of form) if (typeof value === 'string') fields[name] = value;
  const file = form.get('file');
  if (!(file instanceof File)) throw new Error('The form holds no file.');
  const audio = Buffer.from(await file.arrayBuffer());
  return { headers, model: fields.model ?? '', aborted: false, fields, audio, fileName: file.name };
}

export async function startScriptedProvider(): Promise<ScriptedProvider> {
  const chat = new Scripted<ChatCall>();
  const speech = new Scripted<SpeechCall>();
  const models: string[] = [];

  async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const bytes = await buffer(request);
    const watched = <Kind extends Call>(call: Kind): Kind => {
      call.aborted = response.destroyed;
      response.once('close', () => (call.aborted = !response.writableFinished));
      return call;
    };

    if (request.url === '/v1/audio/transcriptions') {
      const reply = await speech.take(watched(await readSpeechCall(request.headers, bytes)));
      return sendWhole(reply, response, transcription);
    }
    if (request.url === '/v1/models' && models.length > 0)
      return void response.end(JSON.stringify({ data: models.map((id) => ({ id })) }));
    if (request.url !== '/v1/chat/completions') return void response.writeHead(404).end();
    const call = watched(readChatCall(request.headers, bytes));
    const reply = await chat.take(call);
    return call.body.stream === true && reply.status === undefined && reply.body === undefined
      ? sendStream(reply, response, call.model)
      : sendWhole(reply, response, (text) => completion(reply, call.model, text));
  }

  const { origin, close } = await serveOnLoopback((request, response) =>
    answer(request, response).catch((error: unknown) => {
      console.error('[scripted provider]', error);
      response.destroy();
    }),
  );
  return { url: `${origin}/v1`, chat, speech, models, close };
}
