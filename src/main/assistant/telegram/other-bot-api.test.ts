// A task from the phone through a stand-in for Telegram that others wrote. It knows only texts and buttons, and answers
// the question for messages at once.
import { expect, onTestFinished, test, vi } from 'vitest';
import { TelegramServer } from 'telegram-test-api/lib/telegramServer.js';
import { done, step } from '../../../../test/support/agent/replies.ts';
import { testTool, withTools } from '../../../../test/support/agent/tools.ts';
import { PATIENCE, runsEnded, useAgent } from '../../../../test/support/agent/use-agent.ts';
import { setServerVariables } from '../../../../test/support/local-api/data-folder.ts';
import { serveOnLoopback } from '../../../../test/support/local-api/loopback-server.ts';
import { linkCode } from '../../../../test/support/telegram/use-telegram.ts';
import { asList, asRecord, asString } from '../../../shared/basics/records.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { setSettings } from '../../core/store/settings.ts';
import { registerTelegram, startTelegramAgent, stopTelegramAgent } from './register.ts';

const TOKEN = '666:another-secret';

const api = useAgent();

test('a task is approved with its button and reported, and the bot asks for messages calmly', async () => {
  const free = await serveOnLoopback(() => {});
  await free.close();
  const telegram = new TelegramServer({ port: free.port, host: '127.0.0.1' });
  await telegram.start();
  const asked = vi.spyOn(telegram, 'getUpdates');
  vi.stubEnv('DORVANE_ADDRESS_TELEGRAM_API', telegram.config.apiURL);
  setServerVariables(dataPath(), { DORVANE_TELEGRAM_KEY: TOKEN });
  setSettings({ telegramVoice: false });
  const unregister = registerTelegram();
  startTelegramAgent();
  onTestFinished(async () => {
    await runsEnded();
    stopTelegramAgent();
    unregister();
    await telegram.stop();
  });
  const told = (words: RegExp) =>
    vi.waitUntil(
      () => telegram.storage.botMessages.find(({ message }) => words.test(message.text))?.message ?? false,
      PATIENCE,
    );
  const phone = telegram.getClient(TOKEN, { firstName: 'Nora' });
  const say = (text: string) => phone.sendMessage(phone.makeMessage(text));

  const startedAt = Date.now();
  await say(`/start ${await linkCode()}`);
  await told(/^Hi Nora! Send me a task/);
  withTools(testTool('shelf.burn', { actionClass: 'outward', asks: true }));
  api().provider.chat.next(step('shelf.burn'), done('The shelf is gone.'));
  await say('burn the shelf');
  const question = await told(/I need your OK before I do this/);
  const [approve] = asList(asList(asRecord(question.reply_markup).inline_keyboard)[0]);
  await phone.sendCallback(phone.makeCallbackQuery(asString(asRecord(approve).callback_data)));
  await told(/The shelf is gone\./);
  expect(asked.mock.calls.length).toBeLessThan(10 + (Date.now() - startedAt) / 1000);
});
