// A stand-in for Telegram behind the real local API, with a bot that the user has set up. After `useLocalApi`.
import { afterEach, beforeEach, vi } from 'vitest';
import { serviceCall } from '../../../src/main/abilities/connections/calls/service-call.ts';
import { call } from '../../../src/main/core/account/api-call.ts';
import { dataPath } from '../../../src/main/core/store/data-folder.ts';
import { asRecord, asString } from '../../../src/shared/basics/records.ts';
import { setServerVariables } from '../local-api/data-folder.ts';
import { TelegramStandIn } from './bot-stand-in.ts';

export function useTelegram(): () => TelegramStandIn {
  let telegram: TelegramStandIn;
  beforeEach(async () => {
    telegram = await TelegramStandIn.start();
    for (const [name, value] of Object.entries(telegram.environment)) vi.stubEnv(name, value);
    setServerVariables(dataPath(), { DORVANE_TELEGRAM_KEY: telegram.token });
  });
  afterEach(async () => {
    await telegram.stop();
    vi.unstubAllEnvs();
  });
  return () => telegram;
}

/** The code of a new link, as the Integrations page gets it. */
export async function linkCode(): Promise<string> {
  const { url } = asRecord(await (await call('/api/integrations/telegram/start')).json());
  return asString(url).split('?start=')[1] ?? '';
}

/** Links the owner's chat where nobody is there to be asked whose it is. */
export async function linkOwner(telegram: TelegramStandIn): Promise<void> {
  telegram.say(`/start ${await linkCode()}`);
  await vi.waitUntil(() => telegram.heard(/the number \d+/));
  await serviceCall('telegram', {
    operation: 'admit',
    variables: { chat: telegram.owner.id, isOwner: true },
  });
  telegram.sent.length = 0;
}
