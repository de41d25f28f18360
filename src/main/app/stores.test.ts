// Every store of the program, on a disk that fails for a moment: nothing that was there is gone, and what the user was
// told is true after a restart. A module that stores anything belongs in one of the two tables.
import fs from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { fillDisk, holdFiles } from '../../../test/support/failing-disk.ts';
import { installFakeHost } from '../../../test/support/fake-host/install.ts';
import { useFakeHost } from '../../../test/support/fake-host/use-fake-host.ts';
import { transcript } from '../../../test/support/dictation/transcripts.ts';
import { wrapOf } from '../../../test/support/meetings/wraps.ts';
import { AccountStore } from '../../../server/account/account-store.ts';
import { AccessKeys } from '../../../server/assistants/access-keys.ts';
import { SealedRecord } from '../../../server/connections/sealed-record.ts';
import { keepStyle, readProfile } from '../../../server/personal/style-store.ts';
import { addDayCounts, readDayCounts } from '../../../server/telemetry/day-counts.ts';
import { emptyAgentView } from '../../shared/agent/run.ts';
import { DAY_MS } from '../../shared/basics/time.ts';
import { emptyCounts } from '../../shared/grow/counts.ts';
import { listCredentials, saveCredential } from '../abilities/credentials/logins/saved-logins.ts';
import { createCredential, listCredentialMetadata } from '../abilities/credentials/vault/vault.ts';
import { githubConnection, keepGithubConnection } from '../abilities/connections/github/stored-connection.ts';
import { addText } from '../abilities/folders/store/items.ts';
import { createFolder, getFolder, listFolders } from '../abilities/folders/store/folders.ts';
import { logoOf, saveLogo } from '../abilities/mcp/connectors/logos.ts';
import { loadSecrets, saveSecrets } from '../abilities/mcp/connectors/secrets.ts';
import { changeLearned, learned } from '../abilities/skills/learning/learned-file.ts';
import { userSkills } from '../abilities/skills/own/user-skills.ts';
import { addFact, listItems } from '../agent/memory/items/store.ts';
import { memoryDir } from '../agent/memory/folder.ts';
import { addVenture, readVentureFile } from '../agent/memory/lives/ventures.ts';
import { saveMemory } from '../agent/memory/service/save.ts';
import { allDocs } from '../agent/memory/sections/files.ts';
import { listTasks, saveTask } from '../agent/store/routines.ts';
import { madeNames, noteMade } from '../agent/store/made-files.ts';
import { noteRealWorldSpend, spentThisMonth } from '../agent/store/spend-ledger.ts';
import { growFile, saveGrowFile } from '../assistant/grow/grow-file.ts';
import { accessSwitches } from '../assistant/team/claude/switches.ts';
import { chatState, rememberPerson } from '../assistant/telegram/chat/person.ts';
import { setInFlight } from '../assistant/telegram/chat/in-flight.ts';
import { flushDataNow, readData } from '../core/store/data/data-file.ts';
import { upsertTranscript } from '../core/store/data/history.ts';
import { dataPath } from '../core/store/data-folder.ts';
import { getSettings, setSettings } from '../core/store/settings.ts';
import { readSealedText } from '../core/store/sealed.ts';
import { finishLateWrites } from '../core/store/until-written.ts';
import { SnippetStore } from '../dictation/quillet/snippet-store.ts';
import { askChats, forgetAskChats } from '../personal/ask/chats/ask-chats.ts';
import { listPeople, savePerson } from '../personal/meetings/store/people.ts';
import { listMeetings, saveWrap } from '../personal/meetings/store/meetings.ts';
import { addNote, listNotes } from '../personal/notes/store/notes.ts';
import { createReminder, listReminders } from '../personal/notes/store/reminders.ts';
import { answerQuestion, writingVoiceStatus } from '../personal/style/voice/writing-voice.ts';
import { rememberSong, songHistory } from '../studio/music/history/history.ts';
import { addRoot, listRoots } from '../studio/sound/library/library.ts';
import { recordChoice, tasteEvents } from '../studio/sound/taste/events.ts';
import { bookFile } from '../work/jobs/host/stores.ts';
import { longTaskStore } from '../work/tasks/host.ts';
import { newLongTask } from '../work/tasks/ledger/record.ts';

useFakeHost();
beforeEach(() => {
  // Nobody has to sit out the waits for a lock.
  vi.spyOn(Atomics, 'wait').mockReturnValue('timed-out');
});

interface Store {
  /** Adds something that is named by a word. False, or throwing, says that it was not kept. */
  put(word: string): unknown;
  /** Everything that the program then shows, which names the words. */
  shown(): unknown;
  /** It holds one thing, and the latest takes the place of the earlier one. */
  holdsOne?: true;
}

const both = (word: string) => (word === 'first' ? 1 : 20);
const wordsIn = (sum: number) => [sum % 20 === 1 && 'first', sum >= 20 && 'second'];
const server = () => dataPath('server');
const records = () => path.join(server(), 'records');
const snippets = new SnippetStore(() => dataPath('quillet-snippets.json'));
const run = (task: string) => ({
  task,
  ms: 1,
  ok: true,
  result: '',
  steps: [],
  usage: emptyAgentView().usage,
});
const sealed = () => new SealedRecord(path.join(server(), 'google.sealed'), Buffer.alloc(32, 7), 'grants');
const sealedWords = () => (sealed().read() || 'none').split(',');

/** By the module that writes. */
const STORES: Readonly<Record<string, Store>> = {
  'server/account/account-store.ts': {
    put: (word) => new AccountStore(dataPath()).signIn({ label: word }),
    shown: () => new AccountStore(dataPath()).devices(),
  },
  'server/assistants/access-keys.ts': {
    put: (label) => new AccessKeys(dataPath()).make({ label, scopes: [], days: 1 }),
    shown: () => new AccessKeys(dataPath()).list(),
  },
  'server/connections/sealed-record.ts': {
    put: (word) => sealed().write([...sealedWords(), word].join()),
    shown: sealedWords,
  },
  'server/personal/style-store.ts': {
    put: (profile) => keepStyle(records(), { profile, samples: 1, interview: 0 }),
    shown: () => readProfile(records()),
    holdsOne: true,
  },
  'server/telemetry/day-counts.ts': {
    put: (word) =>
      addDayCounts(records(), word, new Map([['2026-01-01', { ...emptyCounts(), xp: both(word) }]])),
    shown: () => wordsIn(readDayCounts(records()).get('2026-01-01')?.xp ?? 0),
  },
  'abilities/connections/github/stored-connection.ts': {
    put: (login) => keepGithubConnection({ token: 'x', scopes: [], login, connectedAt: '' }),
    shown: githubConnection,
    holdsOne: true,
  },
  'abilities/credentials/logins/saved-logins.ts': {
    put: (word) => saveCredential({ host: `${word}.test`, secret: 'x' }),
    shown: listCredentials,
  },
  'abilities/credentials/vault/vault-file.ts': {
    put: (label) =>
      createCredential({
        type: 'account',
        label,
        origin: `https://${label}.test`,
        fields: { username: label, password: 'x' },
        fieldPermissions: [],
        requiresUserAuth: false,
      }),
    shown: listCredentialMetadata,
  },
  'abilities/folders/store/manifest.ts': {
    async put(title) {
      const [folder = await createFolder({ name: 'Lease' })] = await listFolders();
      await addText(folder.id, { title, text: `about ${title}` });
    },
    shown: async () => Promise.all((await listFolders()).map(({ id }) => getFolder(id))),
  },
  'abilities/mcp/connectors/logos.ts': {
    put: (word) => saveLogo(word, `data:image/png,${word}`),
    shown: () => [logoOf('first'), logoOf('second')],
  },
  'abilities/mcp/connectors/secrets.ts': {
    put: (apiKey) => saveSecrets(apiKey, { apiKey }),
    shown: () => [loadSecrets('first'), loadSecrets('second')],
  },
  'abilities/skills/learning/learned-file.ts': {
    put: (word) => changeLearned({ forgotten: [...learned().forgotten, word] }),
    shown: learned,
  },
  'abilities/skills/own/skill-files.ts': {
    put: (word) => userSkills.add({ title: `The ${word} skill`, body: `Do the ${word} thing with care.` }),
    shown: () => userSkills.list(),
  },
  'agent/memory/items/memory-file.ts': {
    put: (word) => addFact(`The ${word} cat is called ${word === 'first' ? 'Mishmish' : 'Zorvek'}`),
    shown: listItems,
  },
  'agent/memory/lives/ventures.ts': {
    put: (word) => addVenture(memoryDir(), word),
    shown: () => readVentureFile(memoryDir()),
  },
  'agent/memory/sections/files.ts': {
    put: (word) =>
      saveMemory([{ text: `The ${word} office is in ${word} street`, source: 'told' }])[0]?.action !==
      'refused',
    shown: () => allDocs(memoryDir()),
  },
  'agent/store/agent-file.ts': {
    put: (name) =>
      saveTask({
        id: name,
        name,
        instruction: name,
        schedule: { kind: 'manual' },
        unattended: false,
        enabled: true,
        createdAt: '',
      }),
    shown: listTasks,
  },
  'agent/store/made-files.ts': {
    put: (word) => noteMade(word, process.execPath),
    shown: () => ['first', 'second'].filter((word) => madeNames(word).length > 0),
  },
  'agent/store/spend-ledger.ts': {
    put: (word) => noteRealWorldSpend('run', both(word)),
    shown: () => wordsIn(spentThisMonth()),
  },
  'assistant/grow/grow-file.ts': {
    put(word) {
      growFile().seenTips.push(word);
      saveGrowFile();
    },
    shown: growFile,
  },
  'assistant/team/claude/switches.ts': {
    put: (word) =>
      accessSwitches.change((now) => ({ ...now, [word === 'first' ? 'enabled' : 'allowTasks']: true })),
    shown: () => [accessSwitches.current.enabled && 'first', accessSwitches.current.allowTasks && 'second'],
  },
  'assistant/telegram/chat/in-flight.ts': {
    put: (task) => setInFlight({ runId: null, task, startedAt: 0, ar: false, queued: 0, bounds: {} }),
    shown: () => readSealedText(dataPath('telegram-inflight.sealed')),
    holdsOne: true,
  },
  'assistant/telegram/chat/person.ts': {
    put: (name) => rememberPerson({ name, preferred: true }),
    shown: () => chatState().name,
    holdsOne: true,
  },
  'core/store/data/data-file.ts': {
    put: (id) => upsertTranscript(transcript(id)),
    shown: () => readData().transcripts,
  },
  'core/store/settings-file.ts': {
    put: (word) => setSettings(word === 'first' ? { songLibraryFolder: word } : { readLibraryFolder: word }),
    shown: () => [getSettings().songLibraryFolder, getSettings().readLibraryFolder],
  },
  'dictation/quillet/snippet-store.ts': {
    put: (word) => snippets.put(word, `${word}()`, 'typescript', ''),
    shown: () => snippets.list(),
  },
  'personal/ask/chats/ask-chats.ts': {
    put: (text) => {
      const turn = { text, citations: [], at: new Date().toISOString() };
      return askChats().append(
        null,
        { ...turn, id: 'q', role: 'user' },
        { ...turn, id: 'a', role: 'assistant' },
      );
    },
    shown: () => askChats().all(),
  },
  'personal/meetings/store/meet-index.ts': {
    put: (name) =>
      savePerson({
        id: name,
        names: [name],
        role: null,
        company: null,
        handles: {},
        confirmedByUser: true,
        lastSeenMeetingId: null,
        createdAt: '',
        updatedAt: '',
      }),
    shown: listPeople,
  },
  'personal/meetings/store/wrap-file.ts': {
    put: (title) => saveWrap(wrapOf({ meetingId: `mtg_${title}`, title })),
    shown: listMeetings,
  },
  'personal/notes/store/notes.ts': { put: addNote, shown: listNotes },
  'personal/notes/store/reminders.ts': {
    put: (text) => createReminder({ text, dueAt: Date.now() + DAY_MS }),
    shown: listReminders,
  },
  'personal/style/voice/writing-voice.ts': {
    put: (word) => answerQuestion(word === 'first' ? 'friend' : 'client', `the ${word} answer`),
    shown: () => writingVoiceStatus().answered.map((id) => (id === 'friend' ? 'first' : 'second')),
  },
  'studio/music/history/history.ts': {
    put: (title) => rememberSong({ title, source: 'session', confidence: 1 }),
    shown: songHistory,
  },
  'studio/sound/library/library.ts': {
    async put(word) {
      fs.mkdirSync(path.join(dataPath(), '..', word), { recursive: true });
      await addRoot(path.join(dataPath(), '..', word));
    },
    shown: listRoots,
  },
  'studio/sound/taste/events.ts': {
    put: (entryId) => recordChoice({ entryId, context: 'search', verdict: 'use' }),
    shown: tasteEvents,
  },
  'work/jobs/host/stores.ts': {
    put(word) {
      const book = bookFile(dataPath('jobs', 'durations.json'));
      book.save({ ...(book.load() as object), [word]: [1] });
    },
    shown: () => bookFile(dataPath('jobs', 'durations.json')).load(),
  },
  'work/tasks/store.ts': {
    put: (word) => longTaskStore().save(newLongTask(word, `the ${word} task`)) !== null,
    shown: () => longTaskStore().carryable(),
  },
};

/** The program ends and starts again, on a copy of its folders: whatever it held in memory is gone. */
function restart(): void {
  flushDataNow();
  finishLateWrites();
  const before = path.dirname(path.dirname(dataPath()));
  const next = `${before}-next`;
  fs.cpSync(before, next, { recursive: true });
  onTestFinished(installFakeHost(next).remove);
  forgetAskChats();
}

/** Whether the user was told that it is kept. */
async function putIn(store: Store, word: string): Promise<boolean> {
  try {
    return (await store.put(word)) !== false;
  } catch {
    return false;
  }
}

async function expectWords({ shown, holdsOne }: Store, isSecondKept: boolean): Promise<void> {
  const all = JSON.stringify(await shown());
  if (!holdsOne || !isSecondKept) expect(all).toContain('first');
  if (isSecondKept) expect(all).toContain('second');
  else expect(all).not.toContain('second');
  const names = fs.readdirSync(dataPath(), { recursive: true, encoding: 'utf8' });
  expect(names.filter((name) => name.includes('.damaged-'))).toEqual([]);
}

test.each(Object.entries(STORES))('%s loses nothing while its files are locked', async (_module, store) => {
  await putIn(store, 'first');
  restart();
  const files = fs
    .readdirSync(dataPath(), { recursive: true, encoding: 'utf8' })
    .map((name) => dataPath(name));
  const free = holdFiles((file) => files.includes(file));
  await Promise.try(store.shown).catch(() => {});
  const isKept = await putIn(store, 'second');
  free();
  await Promise.try(store.shown).catch(() => {});
  restart();
  await expectWords(store, isKept);
});

test.each(Object.entries(STORES))('%s tells the truth on a full disk', async (_module, store) => {
  await putIn(store, 'first');
  restart();
  const free = fillDisk(path.dirname(path.dirname(dataPath())));
  const isKept = await putIn(store, 'second');
  free();
  restart();
  await expectWords(store, isKept);
});

/** What writes files of the program and is no store to be walked, with the reason. */
const NOT_WALKED: Readonly<Record<string, string>> = {};

const WRITES =
  /\b(?:KeptState|writeStoredJson|writeSealedFile|replaceSealedFile|writeSealedGently|writeFileAtomic|writeDurably)\b/;

test('every module that stores something is in one of the tables', () => {
  const root = path.join(import.meta.dirname, '../../..');
  const modules = ['src/main', 'server'].flatMap((folder) =>
    fs
      .readdirSync(path.join(root, folder), { recursive: true, encoding: 'utf8' })
      .filter((name) => /(?<!\.test)\.ts$/.test(name))
      .map((name) => `${folder}/${name.replaceAll('\\', '/')}`.replace(/^src\/main\//, '')),
  );
  const writers = modules.filter((name) => {
    const file = path.join(root, name.startsWith('server/') ? '' : 'src/main', name);
    return !/^core\/store\/[^/]+$/.test(name) && WRITES.test(fs.readFileSync(file, 'utf8'));
  });
  const listed = [...Object.keys(STORES), ...Object.keys(NOT_WALKED)];
  expect(writers.filter((name) => !listed.includes(name))).toEqual([]);
});
