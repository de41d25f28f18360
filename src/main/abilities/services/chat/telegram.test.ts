// The tool through the real relay and the real bot, to a stand-in for Telegram.
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { toolContext } from '../../../../../test/support/agent/tools.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { linkOwner, useTelegram } from '../../../../../test/support/telegram/use-telegram.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { telegramTool } from './telegram.ts';

const api = useLocalApi();
const telegram = useTelegram();
const call = (args: UnknownRecord) => telegramTool.run(args, toolContext());

test('texts, files and pictures reach the linked chat, and what the user wrote there comes back once', async () => {
  expect((await call({ action: 'inbox' })).text).toContain('NOT CONNECTED: Telegram');
  await linkOwner(telegram());
  await call({ action: 'inbox' });

  const sent = await call({ action: 'send', text: 'مرحبًا' });
  expect(sent).toMatchObject({
    ok: true,
    text: expect.stringContaining(`(message ${telegram().sent[0]?.id})`),
  });
  const path = join(api().host.app.paths.home, 'صورة.png');
  const picture = Buffer.from([0x89, ...Buffer.from('PNG and its pixels')]);
  writeFileSync(path, picture);
  expect(await call({ action: 'send', file: '~/صورة.png', text: 'Look' })).toMatchObject({
    ok: true,
    text: expect.stringMatching(/^Sent صورة\.png to the user's own Telegram chat as a photo/),
  });
  expect(telegram().sent[1]).toMatchObject({
    method: 'sendPhoto',
    text: 'Look',
    file: { name: 'صورة.png', bytes: picture },
  });

  telegram().say('Buy tea');
  await expect.poll(() => telegram().unconfirmed).toBe(0);
  expect((await call({ action: 'inbox' })).text).toMatch(/\n- \[\d{4}-\d\d-\d\d \d\d:\d\d\] Buy tea$/);
  expect((await call({ action: 'inbox' })).text).toBe('Nothing new from the user on Telegram.');
});

test.each([
  [{ file: 'shot.png' }, '"file" must be a full path, like C:\\Users\\you\\Pictures\\shot.png'],
  [{ file: '~/none.png' }, 'there is no file at '],
  [{ file: '~/' }, 'is a folder, not a file'],
  [{}, '"text" is required'],
])('%j sends nothing', async (args, reason) => {
  const result = await call({ action: 'send', ...args });
  expect(result).toMatchObject({ ok: false, text: expect.stringContaining(reason) });
  expect(telegram().sent).toEqual([]);
});
