// What is the user's, in the built program: "Export everything" holds it, and deleting the account takes what the server had.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { withoutCopies } from '../../../src/main/core/store/second-copy.ts';
import { userSkills } from '../../../src/main/abilities/skills/own/user-skills.ts';
import { memoryDir } from '../../../src/main/agent/memory/folder.ts';
import { saveMemory } from '../../../src/main/agent/memory/service/save.ts';
import { saveTask } from '../../../src/main/agent/store/routines.ts';
import { recordRun } from '../../../src/main/agent/store/runs.ts';
import { LOCAL_API_FOLDER } from '../../../src/main/core/account/local-api/files.ts';
import { readArchive } from '../../../src/main/core/archive/read-zip.ts';
import { writeFileAtomic } from '../../../src/main/core/store/atomic-file.ts';
import { upsertTranscript } from '../../../src/main/core/store/data/history.ts';
import { dataPath } from '../../../src/main/core/store/data-folder.ts';
import { SnippetStore } from '../../../src/main/dictation/quillet/snippet-store.ts';
import { saveWrap } from '../../../src/main/personal/meetings/store/meetings.ts';
import { audioDir } from '../../../src/main/personal/meetings/store/paths.ts';
import { rememberSong } from '../../../src/main/studio/music/history/history.ts';
import { footageRoot } from '../../../src/main/studio/footage/store/footage-cache.ts';
import { soundFolder } from '../../../src/main/studio/sound/library/library.ts';
import { projectDir } from '../../../src/main/studio/video-projects/projects/project-files.ts';
import type { Account, ExportResult } from '../../../src/shared/account/account.ts';
import { fillPlaceholders } from '../../../src/shared/language/said.ts';
import { emptyAgentView } from '../../../src/shared/agent/run.ts';
import { transcript } from '../../support/dictation/transcripts.ts';
import { until } from '../../support/e2e/processes.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { textsBelow } from '../../support/e2e/texts-below.ts';
import { lineAt, wrapOf } from '../../support/meetings/wraps.ts';

const put = (folder: string, name: string, content: string) =>
  writeFileAtomic(path.join(folder, name), content);

/** Written before the program starts, each by its own store where that needs no window. */
async function liveHere(): Promise<void> {
  upsertTranscript(transcript('d1', { correctedText: 'The launch needs velvet curtains' }));
  new SnippetStore(() => dataPath('quillet-snippets.json')).put('fetch', 'fetchUser()', 'typescript', '');
  recordRun({
    id: 'r1',
    taskId: null,
    task: 'Tidy the shelf',
    startedAt: new Date().toISOString(),
    ms: 1,
    ok: true,
    result: '',
    steps: [],
    usage: emptyAgentView().usage,
  });
  saveTask({
    id: 'water',
    name: 'Garden',
    instruction: 'Order new seeds',
    schedule: { kind: 'manual' },
    unattended: false,
    enabled: true,
    createdAt: new Date().toISOString(),
  });
  saveWrap(
    wrapOf({ title: 'Planning', segments: [lineAt(0, 900, 'The launch moves to the ninth of March')] }),
  );
  put(audioDir('mtg_1'), 'mic-000000000.webm', 'sound of a meeting');
  put(dataPath('voice-notes'), 'r1.ogg', 'sound of a request');
  saveMemory([
    { text: 'Blue Finch prints posters', about: 'Blue Finch', category: 'business', source: 'told' },
  ]);
  put(memoryDir(), 'imports/2026-01-02-chatgpt.md', 'Redwood rents out canoes');
  rememberSong({ title: 'Blue River', source: 'session', confidence: 1 });
  await userSkills.add({ title: 'Water the plants', body: 'Give each of them one cup of water.' });
  put(projectDir('a1b2c3'), 'project.json', '{"title":"Volcanoes"}');
  put(footageRoot(), 'f1/edl.json', '{"name":"talk.mp4"}');
  put(soundFolder(), 'roots.json', '[{"path":"/home/nora/SFX"}]');
}

/** Done on the pages of the program. */
const ON_PAGES = [
  `dorvane.dictionary.add('Zorvek')`,
  `dorvane.snippets.add('my address', '1 Harbour Road')`,
  `dorvane.notes.add('The hall has marble floors')`,
  `dorvane.reminders.add({ text: 'pay the rent', dueAt: Date.now() + 864e5 })`,
  `dorvane.memory.addFact('Plays the piano')`,
  `dorvane.persona.set('length', 'short')`,
  `dorvane.writingVoice.answer('friend', 'yo habibi')`,
  `dorvane.meet.askInChat(null, 'Where is the harbour?', 'r', false)`,
];

/** What the user finds in the archive, and in which file. Add a line for whatever else is stored. */
const TAKEN_ALONG: [file: RegExp, words: string][] = [
  [/^dictations\.json$/, 'velvet curtains'],
  [/^dictionary\.json$/, 'Zorvek'],
  [/^snippets\.json$/, '1 Harbour Road'],
  [/^code-snippets\.json$/, 'fetchUser()'],
  [/^settings\.json$/, '"agentVoice": false'],
  [/^agent-requests\.json$/, 'Tidy the shelf'],
  [/^jobs\.json$/, 'Order new seeds'],
  [/^notes\.json$/, 'marble floors'],
  [/^reminders\.json$/, 'pay the rent'],
  [/^meetings\/meetings\.json$/, 'Planning'],
  [/^meetings\/notes\/mtg_1\.json$/, 'the ninth of March'],
  [/^meetings\/audio\/mtg_1\//, 'sound of a meeting'],
  [/^audio\/pending-dictation\//, 'sound of a dictation'],
  [/^audio\/agent-requests\//, 'sound of a request'],
  [/^memory\/memory\.json$/, 'Plays the piano'],
  [/^memory\/[^/]+\.md$/, 'prints posters'],
  [/^memory\/imports\//, 'rents out canoes'],
  [/^memory\/persona\.json$/, 'short'],
  [/^memory\/writing-voice\.json$/, 'yo habibi'],
  [/^ask\/conversations\.json$/, 'Where is the harbour?'],
  [/^songs\.json$/, 'Blue River'],
  [/^skills\//, 'one cup of water'],
  [/^videos\//, 'Volcanoes'],
  [/^footage\//, 'talk.mp4'],
  [/^sound\//, 'SFX'],
  [/^server\/account\.ndjson$/, 'nora@localhost'],
];

test('the user takes everything along, and the next account starts without it', async ({
  desktop,
  launch,
  provider,
}) => {
  const app = await launch({ signedIn: true, settings: SETTLED_IN, seed: liveHere });
  const page = await app.page();
  provider.chat.always({ json: { answer: 'By the sea.', found: true } });
  for (const use of ON_PAGES) await page.evaluate(`(async () => void (await ${use}))()`);
  const service = path.join(app.userData, LOCAL_API_FOLDER);

  async function takeAlong(): Promise<Map<string, string>> {
    const result = await page.evaluate<ExportResult>('dorvane.account.exportData()');
    if (!result.ok) throw new Error(fillPlaceholders(result.message));
    await desktop.run('unzip', '-t', result.file);
    const files = readArchive(readFileSync(result.file));
    return new Map(files.map(({ name, data }) => [name, data.toString()]));
  }
  let archive = new Map<string, string>();
  await expect(async () => {
    // The program clears away what it finds there, once, soon after its start.
    put(app.userData, 'pending-dictation/d2/piece-0.bin', 'sound of a dictation');
    archive = await takeAlong();
    const missing = TAKEN_ALONG.filter(
      ([file, words]) => ![...archive].some(([name, text]) => file.test(name) && text.includes(words)),
    );
    expect(missing).toEqual([]);
  }).toPass();
  const guide = archive.get('README.txt') ?? '';
  const shelves = new Set([...archive.keys()].map((name) => name.replace(/\/.*/, '/')));
  expect([...shelves].filter((name) => !guide.includes(name))).toEqual(['README.txt']);

  const before = await page.evaluate<Account>('dorvane.account.get()');
  expect(await page.evaluate('dorvane.account.deleteAccount()')).toMatchObject({ ok: true });
  expect(withoutCopies(readdirSync(service))).toEqual(['access-keys.json', 'account.json']);
  for (const gone of ['credentials.json', 'outbox'])
    expect(existsSync(path.join(app.userData, gone)), gone).toBe(false);
  expect(textsBelow(service).join()).not.toMatch(/nora|habibi/i);

  await page.evaluate('dorvane.account.signIn("google")');
  const after = await until('the next account', () => page.evaluate<Account>('dorvane.account.get()'));
  expect(after.id).not.toBe(before.id);
  const next = await takeAlong();
  expect(next.get('server/account.ndjson')).not.toMatch(/Nora|habibi/);
  expect(next.get('notes.json')).toContain('marble floors');
});
