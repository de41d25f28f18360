import { setImmediate } from 'node:timers/promises';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { setServerVariables } from '../../../../test/support/local-api/data-folder.ts';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import type { AskAgentOptions } from '../../../shared/agent/model-call.ts';
import { fillPlaceholders } from '../../../shared/language/said.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { askWord } from '../loop/ask-word.ts';
import { askAgent } from './ask-agent.ts';
import { DeepSeekAuthError, plainModelFailure } from './failures.ts';
import { resetStalls, visionHealth } from './routes.ts';
import { networkReason } from '../../core/net/network-reason.ts';
import { firstByteBudget, STREAM_STALL_MS } from './wire/time-limits.ts';

const api = useLocalApi();
const chat = () => api().provider.chat;
const ask = (options: Partial<AskAgentOptions> = {}) =>
  askAgent({ system: 'Rules.', turns: [{ role: 'user', text: 'Go.' }], ...options });
const PICTURE_TURNS = [
  { role: 'user' as const, text: 'Look.', images: [{ dataUrl: 'data:image/png;base64,AA==' }] },
];
const [EXECUTE, PLAN] = ['deepseek-flash', 'deepseek-v4-pro'];

/** What the client itself sent, before the local API had its say. */
let sent: { model: string; max_tokens: number; messages: { content: unknown }[] }[];
let answerInstead: (() => Response) | undefined;

beforeEach(() => {
  resetStalls();
  consoleLines();
  sent = [];
  answerInstead = undefined;
  const realFetch = fetch;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    if (typeof url !== 'string' || !url.endsWith('/api/agent') || typeof init?.body !== 'string')
      return realFetch(url, init);
    sent.push(JSON.parse(init.body));
    return answerInstead?.() ?? realFetch(url, init);
  });
});
afterEach(() => void vi.useRealTimers());
const modelsAsked = () => sent.splice(0).map(({ model }) => model);

it('gives the say line once, before the rest has arrived, and reads the usage', async () => {
  const said = Promise.withResolvers<string>();
  async function* chunks() {
    yield* ['{"say":"Opening \\"', 'ملف\\"","done"'];
    await said.promise;
    yield ':"ok"} ';
  }
  chat().next({
    chunks: chunks(),
    usage: { prompt_cache_hit_tokens: 30, prompt_cache_miss_tokens: 10, completion_tokens: 5 },
  });
  const onSay = vi.fn(said.resolve);
  const reply = await ask({ json: true, onSay });
  expect(onSay.mock.calls).toEqual([['Opening "ملف"']]);
  expect(JSON.parse(reply.text)).toMatchObject({ done: 'ok' });
  expect(reply.usage).toMatchObject({ promptTokens: 40, hitRate: 0.75, completionTokens: 5 });
});

it.each(['<think>{"say":"no"}</think>\n', 'Let me see. {"say":"no"}</think>'])(
  'takes off what a model thinks aloud: %s',
  async (thoughts) => {
    const json = '{"say":"On it","done":"It closes with </think>."}';
    const said: string[] = [];
    chat().next(thoughts + json, json);
    for (const _ of [1, 2]) expect((await ask({ onText: (text) => void said.push(text) })).text).toBe(json);
    if (thoughts.startsWith('<')) expect(said.join()).not.toContain('no');
  },
);

it('skips stream lines that are not events, and joins a character split across pieces', async () => {
  const bytes = Buffer.from(
    ': ping\n\ndata: {broken\ndata: {"choices":[{"delta":{"content":"نعم"}}]}\r\ndata: [DONE]',
  );
  function start(controller: ReadableStreamDefaultController): void {
    for (const byte of bytes) controller.enqueue(Uint8Array.of(byte));
    controller.close();
  }
  answerInstead = () => new Response(new ReadableStream({ start }));
  expect(await ask({ onText: () => expect.fail('a listener may throw') })).toMatchObject({
    ok: true,
    text: 'نعم',
  });
});

it('asks a model that failed last until it answers again; a 429 does not count', async () => {
  chat().next({ status: 429 }, 'a', { status: 503 }, { status: 503 }, 'b', { status: 400 }, 'c', 'd');
  await ask();
  expect([modelsAsked(), visionHealth().ok]).toEqual([[EXECUTE, EXECUTE], true]);
  expect((await ask()).text).toBe('b');
  expect([modelsAsked(), visionHealth().ok]).toEqual([[EXECUTE, EXECUTE, PLAN], false]);
  await ask();
  await ask();
  expect(modelsAsked()).toEqual([PLAN, EXECUTE, EXECUTE]);
});

it.each([
  [503, [EXECUTE, EXECUTE, PLAN, PLAN]],
  [400, [EXECUTE, EXECUTE, PLAN]],
])('gives up on %i after every route, the last twice when that can help', async (status, models) => {
  chat().always({ status });
  const onRetry = vi.fn();
  expect(await ask({ onRetry })).toMatchObject({ ok: false, retryable: status >= 500 });
  expect(modelsAsked()).toEqual(models);
  expect(onRetry).toHaveBeenCalledTimes(models.length - 1);
});

it('waits as long as a provider at its limit asks, and names the limit when that does not help', async () => {
  chat().next({ status: 429, headers: { 'retry-after': '1' } }, 'a');
  const startedAt = performance.now();
  expect((await ask()).text).toBe('a');
  expect(performance.now() - startedAt).toBeGreaterThan(900);

  chat().always({ status: 429, headers: { 'retry-after': '0' } });
  expect(plainModelFailure(await ask()).text).toContain('a limit of your plan is reached');
});

it('leaves a stream that has stalled', async () => {
  chat().next({ chunks: ['{"sa'], ending: 'stall' }, 'second');
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const begun = Promise.withResolvers<string>();
  const reply = ask({ onText: begun.resolve });
  await begun.promise;
  vi.advanceTimersByTime(STREAM_STALL_MS);
  expect((await reply).text).toBe('second');
});

it.each(['', 'mine'])(
  'lets a model write for as long as words keep coming, with only "%s" set',
  async (only) => {
    setServerVariables(dataPath(), { DORVANE_LLM_MODEL: only });
    let heard = 0;
    async function* chunks() {
      for (const word of ['one ', 'two ', 'three ', 'four']) {
        const before = heard;
        yield word;
        while (heard === before) await setImmediate();
      }
    }
    chat().next({ chunks: chunks() }, 'asked again');
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const onText = () => {
      vi.advanceTimersByTime(STREAM_STALL_MS - 1);
      heard++;
    };
    expect((await ask({ onText })).text).toBe('one two three four');
  },
);

it('hears the one word of a model that thinks before it answers', async () => {
  chat().next(({ body }) => {
    const tokens = [
      '<think>',
      ...'They ask whether it is done. It seems so to me. '.split(' '),
      '</think>',
      'done',
    ];
    const said = tokens.slice(0, Number(body.max_tokens));
    return { text: said.join(' '), finishReason: said.length < tokens.length ? 'length' : 'stop' };
  });
  const task = { id: 'coding', signal: new AbortController().signal };
  expect(await askWord({ task }, 'ending', 'Is it done?')).toBe('done');
});

it('asks again with more room for a cut-off reply, unless the caller set the cap', async () => {
  const cut = { text: 'ha', finishReason: 'length' };
  chat().next(cut, 'whole', cut);
  expect((await ask()).text).toBe('whole');
  expect(await ask({ maxTokens: 10 })).toMatchObject({ text: 'ha', truncated: true });
  expect(sent.map((body) => body.max_tokens)).toEqual([2500, 8000, 10]);
});

it('answers without the screenshot when no model that can see will, but not after a refusal', async () => {
  chat().next({ status: 503 }, { status: 503 }, 'blind');
  expect((await ask({ vision: 'required', turns: PICTURE_TURNS })).text).toBe('blind');
  expect(sent[0]?.messages[1]?.content).toMatchObject([{ text: 'Look.' }, { image_url: { detail: 'high' } }]);
  expect(sent[2]?.messages[1]?.content).toContain('[1 screenshot could not be sent');

  sent = [];
  answerInstead = () => new Response('', { status: 401 });
  expect(plainModelFailure(await ask({ vision: 'required' })).text).toContain('sign in again');
  expect(modelsAsked()).toEqual([EXECUTE, EXECUTE]);
  answerInstead = () => new Response('', { status: sent.length < 3 ? 503 : 401 });
  await expect(ask({ vision: 'required' })).rejects.toBeInstanceOf(DeepSeekAuthError);
});

it('stops at once when cancelled, and tries nothing else', async () => {
  const stop = new AbortController();
  chat().always({ chunks: ['{'], ending: 'stall' });
  expect(await ask({ signal: stop.signal, onText: () => stop.abort() })).toMatchObject({
    ok: false,
    cancelled: true,
  });
  expect(modelsAsked()).toEqual([EXECUTE]);
});

it('goes on without an optional prompt that the server has lost, and not without a needed one', async () => {
  chat().always('fine');
  await ask();
  api().prompts.delete('tool.files.read@1');
  api().prompts.delete('agent-classify@1');
  expect((await ask({ system: `Tools: ${serverPrompt('tool.files.read', 1)}` })).ok).toBe(true);
  expect(chat().calls.at(-1)?.system.trim()).toBe('Tools:');
  expect(await ask({ system: serverPrompt('agent-classify', 1) })).toMatchObject({
    serverOutdated: true,
    retryable: false,
  });
  expect(chat().calls).toHaveLength(2);
});

it('tells being offline from an unreachable server', async () => {
  await api().stop();
  expect(plainModelFailure(await ask()).text).toContain("I couldn't reach Dorvane");
  const error = fillPlaceholders(
    networkReason(new TypeError('fetch failed', { cause: { code: 'ENOTFOUND' } })),
  );
  expect(plainModelFailure({ error }).text).toContain('internet connection dropped');
});

it.each([
  [false, 20_000, 1, 13_800],
  [false, 60_000, 0, 18_000],
  [true, 40_000, 0, 27_800],
])('first byte budget: thinking %s, %i tokens, %i images', (thinking, tokens, images, ms) => {
  expect(firstByteBudget(thinking, tokens, images)).toBe(ms);
});
