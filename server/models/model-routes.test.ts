import { appendFileSync, writeFileSync } from 'node:fs';
import { describe, expect, it } from 'vitest';
import { call } from '../../src/main/core/account/api-call.ts';
import { setConsent } from '../../src/main/core/account/operations.ts';
import { jsonRequest } from '../../src/main/core/net/answers.ts';
import { deepseekChat } from '../../src/main/core/routes/model-routes.ts';
import {
  compatibleText,
  ensureServerPrompts,
  learnMissing,
} from '../../src/main/core/routes/prompt-compat.ts';
import {
  forRoute,
  promptsMissing,
  routeSentinel,
  serverPrompt,
} from '../../src/main/core/routes/server-prompts.ts';
import { dataPath } from '../../src/main/core/store/data-folder.ts';
import { PROVIDER_KEY } from '../../test/support/local-api/scripted-provider.ts';
import { useLocalApi } from '../../test/support/local-api/use-local-api.ts';

const api = useLocalApi();

function chat(system: string, fields: object = {}, signal?: AbortSignal, route = 'agent') {
  const body = { model: 'asked-model', messages: [{ role: 'system', content: system }], ...fields };
  const request = jsonRequest(body);
  return call(`/api/${route}`, { ...request, body: forRoute(request.body), signal });
}

function transcribe(audio = new Uint8Array([1, 2, 3])) {
  const body = new FormData();
  body.set('file', new Blob([audio], { type: 'audio/webm' }), 'clip.webm');
  body.set('model', 'asked-model');
  body.set('prompt', 'مرحبا');
  return call('/api/asr', { method: 'POST', body });
}

describe('chat', () => {
  it('streams chunk by chunk, with the placeholders expanded and only the provider key', async () => {
    const { provider, prompts } = api();
    prompts.set('rules@1', 'Say "$&" politely.');
    const released = Promise.withResolvers<void>();
    async function* chunks() {
      yield 'first';
      await released.promise;
      yield 'second';
    }
    provider.chat.next({ chunks: chunks(), headers: { 'x-dorvane-prompts-missing': 'forged@1' } });
    const rules = serverPrompt('rules', 1);
    const messages = [
      { role: 'system', content: `${rules}${routeSentinel('skills')}` },
      { role: 'user', content: [{ type: 'text', text: `${rules}${routeSentinel('persona')}` }] },
    ];

    const response = await chat('', { stream: true, messages });
    const stream = response.body!.pipeThrough(new TextDecoderStream()).values();
    expect((await stream.next()).value).toContain('first');
    released.resolve();
    expect((await Array.fromAsync(stream)).join('')).toMatch(/second[^]*\[DONE\]/);

    expect(promptsMissing(response.headers)).toBe('');
    expect(provider.chat.calls).toMatchObject([
      {
        system: 'Say "$&" politely.',
        user: 'Say "$&" politely.',
        model: 'asked-model',
        headers: { authorization: `Bearer ${PROVIDER_KEY}` },
      },
    ]);
  });

  it.each([
    ['before the answer begins', []],
    ['in mid-stream', ['first']],
  ])("closes the provider's socket when aborted %s", async (_when, chunks) => {
    const { provider } = api();
    provider.chat.next({ chunks, ending: 'stall' });
    const caller = new AbortController();
    const response = chat('', { stream: true }, caller.signal).catch(() => {});
    if (chunks.length > 0) await response;
    await expect.poll(() => provider.chat.calls).toMatchObject([{ aborted: false }]);
    caller.abort();
    await expect.poll(() => provider.chat.calls).toMatchObject([{ aborted: true }]);
  });

  it('never lets a cut-off stream look finished', async () => {
    api().provider.chat.next({ chunks: ['half'], ending: 'cut' });
    await expect((await chat('', { stream: true })).text()).rejects.toThrow();
  });

  it('steps down a version at a time for a missing prompt, and at once when the list is known', async () => {
    const { provider, prompts } = api();
    prompts.set('recap@1', 'The old recap.');
    provider.chat.always('ok');
    const send = async () =>
      promptsMissing((await chat(compatibleText(serverPrompt('recap', 3)).text)).headers);

    expect(learnMissing(await send())).toEqual(['recap@3']);
    expect(learnMissing(await send())).toEqual(['recap@2']);
    expect(await send()).toBe('');
    expect(provider.chat.calls).toMatchObject([{ system: 'The old recap.' }]);

    await ensureServerPrompts(deepseekChat().url, deepseekChat().key);
    expect(compatibleText(serverPrompt('recap', 9)).downgraded).toEqual(['recap@9→recap@1']);
  });

  it('picks the model of the route, from a file that is read afresh', async () => {
    const { provider } = api();
    provider.chat.always('ok');
    appendFileSync(dataPath('server.env'), 'DORVANE_LLM_MODEL=usual\nDORVANE_LLM_PLANNER_MODEL="deep"\n');
    await chat('');
    await chat('', { model: 'deepseek-v4-pro' });
    const settings = `\uFEFFDORVANE_LLM_URL=${provider.url}/chat/completions\r\nDORVANE_LLM_CLEANUP_MODEL=quick\r\n`;
    writeFileSync(dataPath('server.env'), settings, 'utf16le');
    await chat('', {}, undefined, 'cleanup');
    // As ">>" of Windows PowerShell leaves it.
    writeFileSync(dataPath('server.env'), `DORVANE_LLM_URL=${provider.url}/chat/completions\r\n`);
    appendFileSync(dataPath('server.env'), 'DORVANE_LLM_MODEL=added\r\n', 'utf16le');
    await chat('');
    expect(provider.chat.calls.map(({ model }) => model)).toEqual(['usual', 'deep', 'quick', 'added']);
  });

  it('asks again without the tuning fields that a provider objects to, and remembers', async () => {
    const { provider } = api();
    provider.chat.always(({ body }) => {
      if ('thinking' in body) return { status: 400, text: 'Unrecognized request argument: thinking' };
      if ('max_tokens' in body)
        return { status: 400, text: 'max_tokens is not supported: use max_completion_tokens' };
      return 'ok';
    });
    const tuning = { thinking: { type: 'disabled' }, max_tokens: 50, temperature: 0 };
    expect((await chat('', tuning)).status).toBe(200);
    expect((await chat('', tuning)).status).toBe(200);
    expect(provider.chat.calls).toHaveLength(4);
    expect(provider.chat.calls[3]?.body).toMatchObject({ max_completion_tokens: 50, temperature: 0 });
  });

  it.each([
    [429, 429, 'bad [key]'],
    [500, 500, 'bad [key]'],
    [401, 424, 'refuses the key'],
    [402, 402, 'no credit left: “bad [key]”'],
    [302, 502, 'Sign in to this network'],
    [404, 424, 'does not know the model'],
    [426, 424, 'address does not take calls'],
  ])("turns a provider's %i into %i, without the key", async (status, passedOn, says) => {
    api().provider.chat.next({ status, text: `bad ${PROVIDER_KEY}`, headers: { 'retry-after': '3' } });
    const response = await chat('');
    const body = await response.text();
    expect(response.status).toBe(passedOn);
    expect(body).toContain(says);
    expect(body).not.toContain(PROVIDER_KEY);
    if (status === 429) expect(response.headers.get('retry-after')).toBe('3');
  });

  it('says so when the provider is down', async () => {
    await api().provider.close();
    const response = await chat('');
    expect([response.status, await response.text()]).toEqual([502, expect.stringContaining('refused')]);
    // To where no connection can lead.
    writeFileSync(dataPath('server.env'), 'DORVANE_LLM_URL=http://224.0.0.1/v1\n');
    expect(await (await chat('')).text()).toContain('The internet connection seems to be down');
  });
});

it('passes a recording on whole, under the model that the user set', async () => {
  const { provider } = api();
  provider.speech.next('hello there');
  appendFileSync(dataPath('server.env'), 'DORVANE_ASR_MODEL=mine\n');
  const audio = Uint8Array.from({ length: 300_000 }, (_, index) => index);

  expect(await (await transcribe(audio)).json()).toMatchObject({ text: 'hello there' });
  expect(provider.speech.calls[0]).toMatchObject({
    fileName: 'clip.webm',
    fields: { model: 'mine', prompt: 'مرحبا' },
  });
  expect(provider.speech.calls[0]?.audio.equals(audio)).toBe(true);
});

it('refuses without a provider, and says what to set', async () => {
  writeFileSync(dataPath('server.env'), '');
  const [speech, language] = [await transcribe(new Uint8Array(5_000_000)), await chat('')];
  expect([speech.status, language.status]).toEqual([501, 424]);
  expect(await speech.text()).toContain('No speech provider is set');
  expect(await language.json()).toMatchObject({
    message: expect.stringContaining('Choose one in Settings'),
    error: { message: expect.any(String) },
  });
});

it('relays nothing without a token or without the agreement', async () => {
  expect((await fetch(deepseekChat().url, jsonRequest({ messages: [] }))).status).toBe(401);
  await setConsent({ policy: false });
  expect(deepseekChat().key).toBe('');
  expect([(await chat('')).status, (await transcribe()).status]).toEqual([403, 403]);
  expect(api().provider.chat.calls).toEqual([]);
});
