import { readFileSync } from 'node:fs';
import { beforeEach, expect, test, vi } from 'vitest';
import { serveOnLoopback } from '../../../../../test/support/local-api/loopback-server.ts';
import { PROVIDER_KEY } from '../../../../../test/support/local-api/scripted-provider.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { likelyModel, modelsFor } from '../../../../shared/account/model-settings.ts';
import { removeAllHandlers } from '../../bridge/handle.ts';
import { dataPath } from '../../store/data-folder.ts';
import { registerModelSettings } from './model-settings.ts';

const api = useLocalApi();
beforeEach(() => {
  registerModelSettings();
  return removeAllHandlers;
});

const openForm = () => api().host.openPage().models;

test('mends an address without /v1, saves what was chosen, and says what answered', async () => {
  const { provider } = api();
  provider.models.push('small', 'large');
  provider.chat.always('ready');
  provider.speech.always('');
  const address = provider.url.replace('/v1', '/');
  const models = openForm();
  expect(await models.list('language', { address, model: '', key: null })).toEqual({
    address: provider.url,
    models: ['small', 'large'],
  });
  expect(await models.save('language', { address, model: 'small', key: null })).toMatchObject({
    ok: true,
    address: provider.url,
  });
  expect(await models.save('speech', { address, model: 'ears', key: 'new key' })).toMatchObject({ ok: true });
  expect(provider.chat.calls).toMatchObject([
    { model: 'small', headers: { authorization: `Bearer ${PROVIDER_KEY}` } },
  ]);
  expect(provider.speech.calls).toMatchObject([
    { model: 'ears', headers: { authorization: 'Bearer new key' } },
  ]);
  const settings = await models.settings();
  expect(settings?.language).toEqual({ address: provider.url, model: 'small', hasKey: true, fixed: [] });
  expect(JSON.stringify(settings)).not.toContain(PROVIDER_KEY);
  expect(await models.save('language', { address: '', model: '', key: null })).toBeNull();
  expect((await models.settings())?.language).toEqual({ address: '', model: '', hasKey: false, fixed: [] });
});

test('says what is wrong, in the words of the provider where it has some', async () => {
  const { provider } = api();
  provider.models.push('small');
  const save = (address: string, model = 'small') =>
    openForm().save('language', { address, model, key: null });
  provider.chat.next(
    { status: 404, text: 'model "larg" not found' },
    { status: 401, text: `bad ${PROVIDER_KEY}` },
  );
  expect(await save(provider.url, 'larg')).toEqual({
    ok: false,
    problem: 'model',
    status: 404,
    said: 'model "larg" not found',
  });
  expect(await save(provider.url)).toMatchObject({ problem: 'key', said: 'bad •••' });
  expect(await save(`${provider.url}/`, '')).toMatchObject({ problem: 'no model' });
  expect(await save('my computer')).toMatchObject({ problem: 'address' });
  expect(await save(`${provider.url}/elsewhere`)).toMatchObject({ problem: 'path' });
  provider.chat.next('ready');
  expect(await save(provider.url)).toMatchObject({ ok: true });
  const states = () => openForm().states();
  expect((await states()).language).toEqual({ address: provider.url, trouble: null });
  await provider.close();
  expect(await save(provider.url)).toMatchObject({ problem: 'unreachable' });
  expect((await states()).language).toEqual({ address: provider.url, trouble: 'silent' });
  await openForm().save('language', { address: '', model: '', key: null });
  expect((await states()).language).toBeNull();
});

test('keeps the provider that works until another has answered, or is wanted all the same', async () => {
  const asked: string[] = [];
  const hosted = await serveOnLoopback((request, response) => {
    asked.push(`${request.method} ${request.url}`);
    if (request.url?.startsWith('/intranet')) return void response.end('<!doctype html>Welcome');
    if (!request.url?.startsWith('/v1/')) return void response.writeHead(404).end('Unknown request URL');
    const words = { error: { message: 'Incorrect API key provided' } };
    response.writeHead(401, { 'content-type': 'application/json' }).end(JSON.stringify(words));
  });
  const models = openForm();
  const before = await models.settings();
  const draft = { address: hosted.origin, model: '', key: null };
  expect(await models.save('language', draft)).toEqual({ ok: false, problem: 'no key', status: 401 });
  expect(await models.save('language', { ...draft, key: 'wrong' })).toMatchObject({ problem: 'key' });
  // No model was named, so none was asked for.
  expect(asked.filter((call) => call.startsWith('POST'))).toEqual([]);
  const page = { ...draft, address: `${hosted.origin}/intranet`, model: 'small' };
  expect(await models.save('language', page)).toMatchObject({ problem: 'path' });
  const unknown = { ...page, address: `${hosted.origin}/api` };
  expect(await models.save('language', unknown)).toEqual({ ok: false, problem: 'path', status: 404 });
  expect(await models.settings()).toEqual(before);
  await models.keep('language', page);
  expect((await models.settings())?.language).toMatchObject({ address: page.address, hasKey: false });
  expect((await models.states()).language?.trouble).toBe('silent');
  await hosted.close();
});

test('offers first the models that write for the one, and those that hear for the other', () => {
  const listed = [
    'swift-1',
    'scribe-1',
    'text-embedding-3',
    'whisper-large-v3',
    'gpt-4o-transcribe',
    'tts-1',
  ];
  const hearing = ['scribe-1', 'whisper-large-v3', 'gpt-4o-transcribe'];
  expect(modelsFor('language', listed)).toEqual(['swift-1', ...hearing]);
  expect(modelsFor('speech', listed)).toEqual([...hearing, 'swift-1']);
});

test.each([
  ['speech', ['harbor-large', 'harbor-listen'], 'harbor-listen'],
  ['speech', ['north', 'south'], ''],
  ['speech', ['ears'], 'ears'],
  ['language', ['harbor-listen', 'harbor-large', 'harbor-small'], 'harbor-large'],
] as const)('begins with a model for %s only where %j tells which', (kind, listed, likely) => {
  expect(likelyModel(kind, listed)).toBe(likely);
});

test('needs no name from a provider that takes any', async () => {
  const { provider } = api();
  provider.chat.always('ready');
  const address = provider.url;
  const host = new URL(address).host;
  const trial = await openForm().save('language', { address, model: '', key: null });
  expect(trial).toMatchObject({ ok: true, model: host });
});

test('the environment wins, and a key is never sent to another address', async () => {
  const seen: unknown[] = [];
  const other = await serveOnLoopback((request, response) => {
    seen.push(request.headers.authorization);
    response.writeHead(404).end();
  });
  vi.stubEnv('DORVANE_ASR_MODEL', 'from-outside');
  const models = openForm();
  await models.save('speech', { address: other.origin, model: 'mine', key: null });
  expect(seen.length).toBeGreaterThan(0);
  expect(seen.filter(Boolean)).toEqual([]);
  expect((await models.settings())?.speech).toMatchObject({ model: 'from-outside', fixed: ['model'] });
  expect(readFileSync(dataPath('server.env'), 'utf8')).not.toContain('mine');
  await other.close();
});
