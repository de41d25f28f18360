// Tasks from the phone in the built program, with a stand-in for Telegram.
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { textOf } from '../../../src/main/core/store/file-facts.ts';
import type { ExportResult } from '../../../src/shared/account/account.ts';
import {
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
  toldToModel,
  turnCalls,
} from '../../support/agent/replies.ts';
import { linkPhone, test } from '../../support/e2e/phone.ts';
import { processesUsing, until } from '../../support/e2e/processes.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { oggOpus, spoken } from '../../support/e2e/sound.ts';
import { expect } from '../../support/e2e/test.ts';
import { textsBelow } from '../../support/e2e/texts-below.ts';

const MIB = 1024 * 1024;

/** The process that runs the local API. */
function serverPid(folder: string): number {
  // Others may end while they are looked at.
  const isServer = (pid: number) => textOf(`/proc/${pid}/cmdline`).includes('local-api.worker');
  return processesUsing(folder).find(isServer) ?? 0;
}

test('a phone scans the code, sends tasks and files, and gets the answers, whatever breaks down meanwhile', async ({
  launch,
  provider,
  desktop,
  telegram,
}) => {
  test.slow();
  answerSideCalls(provider);
  const told = (words: RegExp) => until(`the bot to say ${words}`, () => telegram.heard(words));
  const env = telegram.environment;
  const settings = { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, telegramVoice: false };
  const app = await launch({ signedIn: true, settings, env });

  await linkPhone(telegram, app);
  telegram.say('steal it', {}, telegram.stranger);
  telegram.sendFile('document', Buffer.from('x'), {}, telegram.stranger);

  // A task that needs an approval and makes a file.
  const report = path.join(desktop.home, 'Documents/dust.txt');
  mkdirSync(path.dirname(report), { recursive: true });
  writeFileSync(report, 'dust');
  provider.chat.next(step('files.write', { path: report, text: 'ashes' }), done('The report is written.'));
  telegram.say('write a report of the shelf');
  await told(/^Nora, I need your OK before I do this:/);
  telegram.press('c:1:y', telegram.stranger);
  telegram.pressLabel('✅');
  await told(/The report is written\.[^]*Attached dust\.txt here\.$/);
  expect(telegram.sent.find(({ file }) => file)?.file).toEqual({
    name: 'dust.txt',
    bytes: readFileSync(report),
  });

  // What comes with a message.
  provider.speech.always('tidy the shelf');
  provider.chat.next(done('It is tidy.'), done('It is a list.'));
  telegram.sendFile('voice', oggOpus(spoken('tidy the shelf')), { duration: 2, mime_type: 'audio/ogg' });
  await told(/It is tidy\./);
  expect(toldToModel(provider)).toContain('tidy the shelf');
  telegram.sendFile('document', Buffer.from('MZ'), { file_name: 'setup.exe' });
  await told(/^I don't take programs/);
  telegram.sendFile('document', Buffer.alloc(21 * MIB), { file_name: 'film.pdf' });
  await told(/^That file is over 20 MB/);
  telegram.sendFile('document', Buffer.from('a,b'), { file_name: '../../list.csv' });
  await told(/It is a list\./);
  expect(readdirSync(path.join(desktop.home, 'Downloads/Dorvane from Telegram'))).toEqual([
    expect.stringMatching(/list\.csv$/),
    expect.stringMatching(/^voice-.*\.ogg$/),
  ]);
  expect(existsSync(path.join(desktop.home, 'list.csv'))).toBe(false);

  // The local API is killed with a message in its hands.
  const server = serverPid(desktop.folder);
  telegram.aroundNextUpdates(
    () => process.kill(server, 'SIGSTOP'),
    () => process.kill(server, 'SIGKILL'),
  );
  provider.chat.next(done('The drawer is tidy.'));
  const turnsBefore = turnCalls(provider).length;
  telegram.say('tidy the drawer');
  await told(/The drawer is tidy\./);
  expect(turnCalls(provider)).toHaveLength(turnsBefore + 1);

  // Telegram is down when one task ends, and the program is killed in the next one.
  const isDown = Promise.withResolvers<void>();
  provider.chat.next({ ...done('The first one is tidy.'), after: isDown.promise }, step('time.now'), {
    chunks: ['{"steps":['],
    ending: 'stall',
  });
  telegram.say('tidy the first desk');
  await until('the first task', () => turnCalls(provider).length === turnsBefore + 2);
  telegram.say('/new tidy the second desk');
  await told(/^Got it\. I'll start on it when/);
  telegram.goDown();
  isDown.resolve();
  await until('the middle of the second task', () => turnCalls(provider).length === turnsBefore + 4);
  await app.quit('SIGKILL');
  telegram.goDown(false);

  const again = await launch({ env });
  const newPage = await again.page();
  expect((await told(/The first one is tidy\./)).buttons).toHaveLength(1);
  await told(/your computer went offline while I was working on “tidy the second desk”/);
  provider.chat.next(done('The second one is tidy.'));
  telegram.pressLabel('Continue');
  await told(/The second one is tidy\./);

  // Nobody else was answered, and the token stays where the user wrote it.
  expect(new Set(telegram.sent.map(({ fields }) => fields.chat_id))).toEqual(new Set([telegram.owner.id]));
  const exported = await newPage.evaluate<ExportResult>('dorvane.account.exportData()');
  const archive = exported.ok ? await desktop.run('unzip', '-p', exported.file) : telegram.token;
  const shown = [archive, await newPage.content(), app.output, again.output];
  await again.quit();
  const holders = [...shown, ...textsBelow(desktop.folder)].filter((text) => text.includes(telegram.token));
  expect(holders).toEqual([readFileSync(path.join(desktop.userData, 'server.env'), 'latin1')]);
});
