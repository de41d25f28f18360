// How soon the bot answers a message, and what voice notes and large files cost the main process.
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { serviceCall } from '../../src/main/abilities/connections/calls/service-call.ts';
import { sendFile } from '../../src/main/assistant/telegram/runs/reply.ts';
import { encodeVoiceNote } from '../../src/main/assistant/telegram/voice/encode.ts';
import { call } from '../../src/main/core/account/api-call.ts';
import { startLocalApi, stopLocalApi } from '../../src/main/core/account/local-api/process.ts';
import { installApiPool } from '../../src/main/core/net/pool.ts';
import { setSettings } from '../../src/main/core/store/settings.ts';
import { platform, setPlatform } from '../../src/platform/current.ts';
import { asRecord, asString } from '../../src/shared/basics/records.ts';
import { sleep } from '../../src/shared/basics/time.ts';
import { answerSideCalls, done, SCRIPTED_RUN_SETTINGS } from '../../test/support/agent/replies.ts';
import { Desktop } from '../../test/support/e2e/desktop.ts';
import { startChromiumHost } from '../../test/support/e2e/hosts.ts';
import { Outside } from '../../test/support/e2e/outside.ts';
import { until } from '../../test/support/e2e/processes.ts';
import { SETTLED_IN } from '../../test/support/e2e/routes.ts';
import { RunningApp } from '../../test/support/e2e/running-app.ts';
import { seed } from '../../test/support/e2e/seed.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { seedProviders, seedSignIn, setServerVariables } from '../../test/support/local-api/data-folder.ts';
import { serveOnLoopback } from '../../test/support/local-api/loopback-server.ts';
import { startScriptedProvider } from '../../test/support/local-api/scripted-provider.ts';
import { TelegramStandIn } from '../../test/support/telegram/bot-stand-in.ts';
import { type Figure, longestHold, median, percentile, timeRuns } from '../measure.ts';

const MESSAGES = 10;
const NOTES = 5;
const NOTE_SECONDS = 60;
const RATE = 24_000;
const FILE_BYTES = 19 * 1024 * 1024;

/** The built program, from the moment at which Telegram has the message. */
async function answerFigures(): Promise<Figure[]> {
  const [desktop, outside, provider, telegram] = await Promise.all([
    Desktop.start(),
    Outside.start(),
    startScriptedProvider(),
    TelegramStandIn.start(),
  ]);
  answerSideCalls(provider);
  provider.chat.always(done());
  await seed(desktop, () => {
    seedProviders(desktop.userData, provider);
    seedSignIn(desktop.userData, platform().encryption);
    setSettings({ ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, telegramVoice: false });
  });
  setServerVariables(desktop.userData, { DORVANE_TELEGRAM_KEY: telegram.token });
  const app = new RunningApp(desktop, {
    env: { DORVANE_OUTSIDE_ORIGIN: outside.origin, ...telegram.environment },
  });
  try {
    const page = await app.page();
    const link = asRecord(await page.evaluate("dorvane.integrations.connect('telegram')"));
    telegram.say(`/start ${asString(link.url).split('=')[1]}`);
    const question = await app.page('dialog');
    const yes = question.getByRole('button', { name: 'Yes, connect it' });
    await yes.click().catch(() => {});
    await until('the link', () => telegram.heard(/^Hi/));
    const times: number[] = [];
    for (let message = 0; message < MESSAGES; message++) {
      const start = performance.now();
      telegram.say('/new tidy the shelf');
      while (!telegram.heard(/^On it/)) await sleep(1);
      times.push(performance.now() - start);
      await until('the report', () => telegram.heard(/^Done/));
    }
    return [
      { name: 'message to "On it", median', value: median(times), unit: 'ms', goal: 500 },
      { name: 'message to "On it", the slowest', value: percentile(times, 100), unit: 'ms', goal: 500 },
    ];
  } finally {
    await app.quit();
    outside.stop();
    await Promise.all([provider.close(), telegram.stop(), desktop.stop()]);
  }
}

async function voiceFigures(): Promise<Figure[]> {
  const desktop = await Desktop.start();
  const { host, stop } = await startChromiumHost(desktop);
  setPlatform(host);
  try {
    const samples = Float32Array.from({ length: NOTE_SECONDS * RATE }, (_, at) => Math.sin(at / 9) / 2);
    const encode = async () => {
      if (!(await encodeVoiceNote({ samples, rate: RATE }))) throw new Error('No note was made.');
    };
    // The first window also starts the browser, which the program has running.
    await encode();
    let times: number[] = [];
    const hold = await longestHold(async () => (times = await timeRuns(NOTES, encode)));
    return [
      { name: 'encoding a note of 60 s, median', value: median(times), unit: 'ms', goal: 3000 },
      { name: 'event loop held by the notes, longest', value: hold, unit: 'ms', goal: 50 },
    ];
  } finally {
    await stop();
    await desktop.stop();
  }
}

/** The local API runs as its own process here, and what it sends is thrown away. */
async function fileFigures(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  const from = { id: 1, first_name: 'Nora', is_bot: false };
  const waiting: object[] = [];
  const telegram = await serveOnLoopback((request, response) => {
    const isQuestion = request.url?.endsWith('/getUpdates');
    const result = isQuestion ? waiting.splice(0) : { username: 'NorasBot', message_id: 1 };
    request.resume().on('end', () => {
      response.writeHead(200, { 'content-type': 'application/json' });
      response.end(JSON.stringify({ ok: true, result }));
    });
  });
  process.env.DORVANE_ADDRESS_TELEGRAM_API = telegram.origin;
  seedSignIn(host.app.paths.userData, host.encryption);
  setServerVariables(host.app.paths.userData, { DORVANE_TELEGRAM_KEY: '1:secret' });
  await installApiPool();
  await startLocalApi();
  const ask = async (route: string) => asRecord(await (await call(route)).json());
  const { url } = await ask('/api/integrations/telegram/start');
  const text = `/start ${asString(url).split('=')[1]}`;
  waiting.push({
    update_id: 1,
    message: { message_id: 1, date: 1, from, chat: { id: 1, type: 'private' }, text },
  });
  await until('the question whose chat it is', async () => asRecord((await ask('/api/sync')).telegram).guest);
  await serviceCall('telegram', { operation: 'admit', variables: { chat: 1, isOwner: true } });

  const file = path.join(host.app.paths.documents, 'film.pdf');
  writeFileSync(file, Buffer.alloc(FILE_BYTES, 7));
  const hold = await longestHold(async () => {
    if (!(await sendFile(file))) throw new Error('The file was not sent.');
  });
  stopLocalApi();
  await telegram.close();
  remove();
  return [{ name: 'event loop held by a file of 19 MiB, longest', value: hold, unit: 'ms', goal: 50 }];
}

export default async function measure(): Promise<Figure[]> {
  return [...(await answerFigures()), ...(await voiceFigures()), ...(await fileFigures())];
}
