// Incognito in the built program: everything that stores something is used once. After a restart nothing of it is on the
// disk, but for what is meant to stay.
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { Page } from '@playwright/test';
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import type { MeetView } from '../../../src/shared/meetings/view.ts';
import {
  answersTo,
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
} from '../../support/agent/replies.ts';
import { serveSite } from '../../support/browser/site.ts';
import { startMicrophoneAlone } from '../../support/e2e/loudspeakers.ts';
import { recordTalk } from '../../support/e2e/meeting.ts';
import { linkPhone, test } from '../../support/e2e/phone.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { runTask } from '../../support/e2e/run-task.ts';
import { oggOpus, spoken } from '../../support/e2e/sound.ts';
import { Speaker } from '../../support/e2e/speaker.ts';
import { expect } from '../../support/e2e/test.ts';
import { tracesOn } from '../../support/e2e/traces.ts';
import { gitProject } from '../../support/processes/git-project.ts';
import { ffmpeg } from '../../support/video/ffmpeg.ts';

/** Each use plants the first word and one of its own. The others are names that a dictation could teach. */
const PLANTED = /marmalade(?:.[a-z]+)?|quenthara|zorvek/gi;

/** What a page can have stored. Add a line for each new way. */
const FROM_PAGES = [
  `dorvane.notes.add('marmalade note')`,
  `dorvane.agent.memory.add('I eat marmalade facts every day')`,
  `dorvane.memory.addFact('I collect marmalade items in jars')`,
  `dorvane.memory.importPaste('chatgpt', '- I sell marmalade imports in Leeds')`,
  `dorvane.skills.submit({ title: 'marmalade skill', body: 'Stir the marmalade skill for an hour.' })`,
  `dorvane.clipboard.write('marmalade clipboard')`,
  `dorvane.reminders.add({ text: 'marmalade reminder', dueAt: Date.now() + 864e5 })`,
  `dorvane.lexicon.add('marmalade term')`,
  `dorvane.snippets.add('marmalade trigger', 'marmalade snippet')`,
  `dorvane.meet.addRule('marmalade rule')`,
  `dorvane.writingVoice.answer('friend', 'marmalade voice')`,
  `dorvane.credentials.create({
    type: 'payment', label: 'marmalade wallet', origin: 'shop.test', fields: { card_number: '4242424242424242' },
    fieldPermissions: [{ field: 'card_number', allowedActions: ['checkout'] }],
  })`,
];

/** What is meant to stay, and why. */
const KEPT: [file: string, words: string[], reason: string][] = [
  ['credentials-v2.json', ['wallet'], 'the wallet holds what the user puts into it'],
  ['flow-data.json', ['term', 'trigger', 'snippet'], 'the user writes these lists by hand'],
  ['meet.json', ['rule'], 'the user writes it for later meetings'],
  ['reminders.json', ['reminder'], 'it is made to come back'],
  ['writing-voice.json', ['voice'], 'the user answers to be written for'],
];

/** The tools that store something, each with its arguments and, where it must refuse, the reason that it gives. */
type Use = [tool: string, args: UnknownRecord, refusal?: RegExp];

/** For the run that uses all of them. */
const LONG_RUN_MS = 150_000;

const AGENT = `#!/bin/sh
case "$1" in --version) echo 2.0; exit;; update) exit;; esac
echo 'marmalade terminal'
`;

async function phase(page: Page): Promise<string> {
  return (await page.evaluate<MeetView>('dorvane.meet.view()')).phase;
}

test('incognito leaves nothing', async ({ desktop, launch, openEditor, provider, telegram }) => {
  test.slow();
  const home = (...names: string[]) => path.join(desktop.home, ...names);
  writeFileSync(path.join(desktop.folder, 'bin/codex'), AGENT, { mode: 0o755 });
  const { folder: project } = gitProject(home('site'), { 'a.txt': 'one' });
  mkdirSync(home('papers'));
  const picture = ['-f', 'lavfi', '-i', 'testsrc=s=160x90:r=10'];
  ffmpeg(...picture, '-f', 'lavfi', '-i', "flite=text='hello there'", '-t', '3', home('marmalade video.mp4'));
  writeFileSync(home('marmalade book.txt'), 'It was a marmalade novel. '.repeat(40));
  const site = await serveSite({ '/marmalade-page': '<title>marmalade title</title><p>marmalade site</p>' });
  await startMicrophoneAlone(desktop, spoken('we should buy three new computers for the office'));

  answerSideCalls(provider);
  provider.chat.when(({ system }) => system.startsWith('Describe a recording'), { json: {} });
  provider.speech.always('They make marmalade speeches in the old factory.');
  const app = await launch({
    signedIn: true,
    realSound: true,
    env: telegram.environment,
    settings: {
      ...SETTLED_IN,
      ...SCRIPTED_RUN_SETTINGS,
      transcription: 'cloud',
      chunkedDictation: false,
      learnFromDictation: true,
      agentAskFirst: false,
      agentCodingTool: 'codex',
      agentShowTerminal: false,
      telegramVoice: false,
    },
  });
  const page = await app.page();
  const speaker = await Speaker.at(app, desktop);
  await page.evaluate('dorvane.incognito.set(true)');

  await test.step('pages', async () => {
    for (const use of FROM_PAGES) {
      const refusal = await page.evaluate(`${use}.then(() => '', String)`);
      expect(refusal, use).toMatch(/^$|incognito/i);
    }
    await page.evaluate(`dorvane.read.open(${JSON.stringify(home('marmalade book.txt'))})`);
    provider.chat.next({ json: { answer: 'In the marmalade answer.', found: true } });
    await page.evaluate(`dorvane.meet.askInChat(null, 'Where is the marmalade question?', 'r', false)`);
  });

  await test.step('the agent', async () => {
    const uses: Use[] = [
      ['files.write', { path: home('marmalade file.txt'), text: 'marmalade text' }],
      ['doc.write', { path: home('papers/marmalade letter.docx'), markdown: 'Dear marmalade reader' }],
      ['docs.read', { folder: home('papers') }],
      ['files.find', { path: home('papers/marmalade letter.docx'), question: 'marmalade passage' }],
      ['note.write', { text: 'marmalade jotting' }],
      ['memory.save', { text: 'The user eats marmalade memories', about: 'food' }, /Incognito/],
      [
        'task.schedule',
        { name: 'marmalade routine', instruction: 'Eat', schedule: { kind: 'daily', time: '09:00' } },
        /could not be saved/,
      ],
      [
        'dorvane.automations',
        {
          action: 'create',
          when: { kind: 'notification', app: 'Mail', match: 'jam' },
          // oxlint-disable-next-line unicorn/no-thenable -- the tool calls it so
          then: 'draft a reply about marmalade wishes',
        },
        /ncognito/,
      ],
      ['sound.library', { add: home('papers') }, /incognito/],
      ['code.start', { brief: 'cook marmalade code', cwd: project }],
      ['dorvane.activity', {}],
      ['background.open', { url: site.url('/marmalade-page') }],
      ['footage.open', { path: home('marmalade video.mp4') }],
    ];
    provider.chat.next(...uses.map(([tool, args]) => step(tool, args)), done('I made marmalade results.'));
    await runTask(page, 'Cook the marmalade task', LONG_RUN_MS);
    for (const [tool, , refusal = /^(?!FAILED)/] of uses)
      expect.soft(answersTo(provider, new RegExp(tool))[0] ?? 'no answer', tool).toMatch(refusal);
  });

  await test.step('a job that waits', async () => {
    const wait = { kind: 'file', path: home('film.mp4'), change: true };
    // oxlint-disable-next-line unicorn/no-thenable -- the tool calls it so
    const job = { what: 'the marmalade render', wait, then: 'check that the marmalade picture plays' };
    provider.chat.next(step('job.handoff', job));
    await page.evaluate(`void dorvane.agent.start('Wait for the marmalade film', 'all')`);
    await until('the job', () => app.output.includes('handed off to job'));
  });

  await test.step('a spoken request', async () => {
    const audio = JSON.stringify([...oggOpus(spoken('tidy the shelf'))]);
    await page.evaluate(`dorvane.agent.speech(new Uint8Array(${audio}), 'audio/ogg', null, 2000, true)`);
    await until('the request to wait for a browser', () => app.output.includes('a spoken task is kept'));
  });

  await test.step('the phone', async () => {
    await linkPhone(telegram, app);
    provider.chat.next(done('There is marmalade jam.'));
    telegram.say('see to the marmalade errand');
    await until('the report', () => telegram.heard(/marmalade jam/));
  });

  await test.step('a meeting', async () => {
    provider.speech.always('we talked about the marmalade meeting '.repeat(24));
    provider.chat.always({ json: {} });
    await recordTalk(app, page, provider);
    await expect.poll(() => phase(page), { timeout: 60_000 }).toBe('ready');
    await speaker.bar.evaluate('dorvane.meet.dismissWrap()');
  });

  await test.step('a dictation that arrives, and one that fails', async () => {
    const editor = await openEditor();
    await editor.focus();
    provider.speech.always('I spoke to Quenthara about the marmalade dictation, Z-O-R-V-E-K, yesterday.');
    await speaker.dictate(3);
    await expect.poll(() => editor.text()).toContain('marmalade');
    await speaker.finished();
    provider.speech.always({ status: 404 });
    await speaker.dictate(3);
    await expect.poll(() => app.output).toContain('[dictation] transcription failed');
    await speaker.finished();
  });

  await test.step('ordinary use afterwards, which writes the stores anew', async () => {
    await page.evaluate('dorvane.incognito.set(false)');
    await page.evaluate(`dorvane.notes.add('Buy bread')`);
    provider.chat.next(step('memory.save', { text: 'The user eats bread', about: 'food' }), done());
    await runTask(page, 'Remember that I eat bread');
  });
  await app.quit();
  site.close();

  const again = await launch({ env: telegram.environment });
  const newPage = await again.page();
  await until('the index', () => again.output.includes('[graph]'));
  provider.chat.next({ json: { answer: 'Nowhere.', found: false } });
  await newPage.evaluate(`dorvane.meet.ask('What do I know of marmalade?', [], 'r')`);
  const told = JSON.stringify(provider.chat.calls.at(-1)?.messages);
  expect(new Set(told.match(PLANTED))).toEqual(new Set(['marmalade reminder', 'marmalade']));
  await again.quit();
  const kept = KEPT.flatMap(([file, words]) => words.map((word) => `${file}: marmalade ${word}`.trim()));
  // The second copy of a store may hold what the store does.
  const traces = (await tracesOn(desktop, PLANTED)).map((trace) => trace.replace('.json.bak: ', '.json: '));
  expect([...new Set(traces)].toSorted()).toEqual(kept.toSorted());
});
