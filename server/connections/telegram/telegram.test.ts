// The user's bot, through the real local API to a stand-in for Telegram.
import { readFileSync } from 'node:fs';
import { expect, test, vi } from 'vitest';
import { useLocalApi } from '../../../test/support/local-api/use-local-api.ts';
import { linkCode, linkOwner, useTelegram } from '../../../test/support/telegram/use-telegram.ts';
import { serviceCall } from '../../../src/main/abilities/connections/calls/service-call.ts';
import { call } from '../../../src/main/core/account/api-call.ts';
import { jsonRequest } from '../../../src/main/core/net/answers.ts';
import { dataPath } from '../../../src/main/core/store/data-folder.ts';
import { asList, asRecord, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import { MINUTE_MS } from '../../../src/shared/basics/time.ts';
import { setServerVariables } from '../../../test/support/local-api/data-folder.ts';

const api = useLocalApi();
const telegram = useTelegram();

const operation = (name: string, variables: UnknownRecord = {}) =>
  serviceCall('telegram', { operation: name, variables });
const sync = async () => asRecord(await (await call('/api/sync')).json()).telegram;
const waiting = async () => asList(asRecord((await operation('claim')).body).messages).map(asRecord);

async function link(): Promise<void> {
  await linkOwner(telegram());
  expect(await sync()).toEqual({ linked: true, pending: 1 });
  const [message] = await waiting();
  expect(message).toMatchObject({ kind: 'text', text: '/start', first: 'Nora' });
  await operation('done', { ids: [message?.id] });
}

test('only a chat that brings a good code, and that the user knows as theirs, is linked and heard', async () => {
  const { stranger, owner } = telegram();
  const admit = (chat: number, isOwner: boolean) => operation('admit', { chat, isOwner });
  expect(await sync()).toEqual({ linked: false, pending: 0 });
  const code = await linkCode();
  telegram().say(`/start ${'x'.repeat(32)}`, {}, stranger);
  telegram().say(`/start ${code}`, { chat: { id: -5, type: 'group', title: 'Friends' } }, stranger);
  await expect.poll(() => telegram().unconfirmed).toBe(0);
  expect(telegram().sent).toEqual([]);

  // A stranger is quicker.
  telegram().say(`/start ${code}`, {}, stranger);
  telegram().say('steal it', {}, stranger);
  telegram().say(`/start ${code}`);
  telegram().say('water the plants');
  await expect.poll(() => telegram().sent.length).toBe(2);
  const numberFor = ({ id }: { id: number }) =>
    /\d{4}/.exec(telegram().sent.find(({ fields }) => fields.chat_id === id)?.text ?? '')?.[0];
  const guest = { chat: stranger.id, name: 'Mallory', check: numberFor(stranger) };
  expect(await sync()).toEqual({ linked: false, pending: 0, guest });
  await admit(stranger.id, false);
  expect(await sync()).toMatchObject({ linked: false, guest: { name: 'Nora', check: numberFor(owner) } });
  await admit(owner.id, true);
  expect(await sync()).toEqual({ linked: true, pending: 2 });

  const tooLate = await linkCode();
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 11 * MINUTE_MS });
  for (const used of [code, tooLate]) telegram().say(`/start ${used}`, {}, stranger);
  await expect.poll(() => telegram().unconfirmed).toBe(0);
  vi.useRealTimers();
  telegram().say(`/start ${await linkCode()}`, {}, stranger);
  telegram().sendFile('document', Buffer.from('x'), {}, stranger);
  telegram().press('c:1:y', stranger);
  telegram().say('hello all', { chat: { id: -5, type: 'group', title: 'Friends' } }, owner);
  telegram().say('buy milk');
  const heard = async () => (await waiting()).map(({ text }) => text);
  await expect.poll(heard).toEqual(['/start', 'water the plants', 'buy milk']);
  expect(telegram().calls).not.toContain('answerCallbackQuery');
});

test('a message is stored sealed, outlives the server, and stays until it is done', async () => {
  await link();
  telegram().say('pay the rent');
  telegram().press('d:abc');
  await expect.poll(async () => (await waiting()).length).toBe(2);
  await api().restart();
  expect(await waiting()).toMatchObject([{ text: 'pay the rent' }, { kind: 'callback', data: 'd:abc' }]);
  expect(readFileSync(dataPath('local-api', 'telegram.sealed')).includes('rent')).toBe(false);
  expect(telegram().calls).toContain('answerCallbackQuery');

  telegram().say('and this one');
  await expect.poll(sync).toEqual({ linked: true, pending: 3 });
  expect(asRecord((await operation('inbox')).body).messages).toMatchObject([{ text: 'and this one' }]);
  expect(asRecord((await operation('inbox')).body).messages).toEqual([]);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 3 * MINUTE_MS });
  expect((await waiting())[0]).toMatchObject({ text: 'pay the rent', late: true });
  vi.useRealTimers();
});

test('texts, buttons and files go out, and a refused photo goes as a document', async () => {
  await link();
  const buttons = [{ text: 'Yes', data: 'c:1:y' }];
  const { body } = await operation('send', { text: '*plain*', buttons });
  expect(body).toMatchObject({ ok: true, result: { message_id: telegram().sent[0]?.id } });
  await operation('unbutton', { messageId: telegram().sent[0]?.id });
  expect(telegram().sent[0]).toMatchObject({ text: '*plain*', buttons: [] });
  expect(telegram().sent[0]?.fields).not.toHaveProperty('parse_mode');

  const data = Buffer.from('no picture').toString('base64');
  expect(await operation('document', { name: 'صورة.png', data, photo: true, caption: 'Big' })).toMatchObject({
    ok: true,
  });
  expect(telegram().sent[1]).toMatchObject({
    method: 'sendDocument',
    text: 'Big',
    file: { name: 'صورة.png' },
  });
  expect(await operation('send', { text: '' })).toMatchObject({
    ok: false,
    status: 400,
    message: 'Bad Request: message text is empty',
  });
});

test('only the files of waiting messages are given, a photo in its largest size', async () => {
  await link();
  telegram().sendFile('photo', Buffer.from('all its pixels'));
  await expect.poll(async () => (await waiting()).length).toBe(1);
  const [{ id, file } = {}] = await waiting();
  const fetchFile = (fileId: unknown) => call('/api/telegram/file', jsonRequest({ fileId }));
  expect(await (await fetchFile(asRecord(file).id)).text()).toBe('all its pixels');
  await operation('done', { ids: [id] });
  expect([(await fetchFile(asRecord(file).id)).status, (await fetchFile('../x')).status]).toEqual([404, 404]);
});

test('what keeps the bot from working is said, and never the token', async () => {
  const start = async () => asRecord(await (await call('/api/integrations/telegram/start')).json()).message;
  telegram().webhook = 'https://elsewhere.test';
  expect(await start()).toMatch(/webhook/);
  telegram().goDown();
  const { message } = await operation('send', { text: 'x' });
  expect(message).toMatch(/not linked/);
  expect(await start()).toMatch(/could not be reached/);
  telegram().goDown(false);
  telegram().webhook = '';
  await link();
  telegram().goDown();
  const lost = await operation('send', { text: 'x' });
  expect(lost).toMatchObject({
    status: 0,
    notConnected: false,
    message: expect.stringContaining('may have gone through'),
  });
  expect(JSON.stringify(lost)).not.toContain('secret');

  telegram().goDown(false);
  const isConnected = async () => {
    const { connectors } = asRecord(await (await call('/api/integrations')).json());
    return asRecord(asRecord(connectors).telegram).connected;
  };
  expect(await isConnected()).toBe(true);
  setServerVariables(dataPath(), { DORVANE_TELEGRAM_KEY: '4242:revoked' });
  telegram().say('wake up');
  await expect.poll(isConnected, { timeout: 20_000 }).toBe(false);
  setServerVariables(dataPath(), { DORVANE_TELEGRAM_KEY: telegram().token });
  await expect.poll(isConnected, { timeout: 20_000 }).toBe(true);
  setServerVariables(dataPath(), { DORVANE_TELEGRAM_KEY: '77:another' });
  expect(await start()).toMatch(/refuses the bot's token/);
  expect(await sync()).toEqual({ linked: false, pending: 0 });
});
