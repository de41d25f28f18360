// Every store of the program, on a disk that fails for a moment: nothing that was there is gone, and what the user was
// told is true after a restart. A module that stores anything belongs in one of the two tables.
import fs from 'node:fs';
import path from 'node:path';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { fillDisk, holdFiles } from '../../../test/support/failing-disk.ts';
import { speedUpClock } from '../../../test/support/fast-clock.ts';
import { installFakeHost } from '../../../test/support/fake-host/install.ts';
import type { FakeHost } from '../../../test/support/fake-host/fake-host.ts';
import { useFakeHost } from '../../../test/support/fake-host/use-fake-host.ts';
import { planOf, playedEngine, restartedEngine } from '../../../test/support/agent/jobs.ts';
import { transcript } from '../../../test/support/dictation/transcripts.ts';
import { wrapOf } from '../../../test/support/meetings/wraps.ts';
import { AccountStore } from '../../../server/account/account-store.ts';
import { AccessKeys } from '../../../server/assistants/access-keys.ts';
import { SealedRecord } from '../../../server/connections/sealed-record.ts';
import { keepStyle, readProfile } from '../../../server/personal/style-store.ts';
import { addDayCounts, readDayCounts } from '../../../server/telemetry/day-counts.ts';
import { readAccount } from '../../shared/account/account.ts';
import { asRecord, isRecord } from '../../shared/basics/records.ts';
import { DAY_MS, SECOND_MS } from '../../shared/basics/time.ts';
import { emptyCounts } from '../../shared/grow/counts.ts';
import { allowIntegration, isAllowed, noteAdded } from '../abilities/background/apps/grants.ts';
import { bridgeToken } from '../abilities/browser/pairing/stored.ts';
import { freshenCodingTool } from '../abilities/coding/catalogue/updates.ts';
import { createCheckpointStore, type RunCheckpoint } from '../agent/loop/checkpoints/store.ts';
import { assignSection, readContextFile, writeContextFile } from '../agent/memory/lives/contexts-file.ts';
import { loadChoices, toolBlocksFor } from '../agent/tools/prompt/stored-choices.ts';
import { addButton, loadButtons, saveButtonsNow } from '../assistant/telegram/chat/buttons.ts';
import { deviceId as telegramDeviceId } from '../assistant/telegram/relay/device.ts';
import { credentials, save as saveSignIn } from '../core/account/credentials.ts';
import { deviceId } from '../core/account/device.ts';
import { readVariables } from '../core/account/local-api/providers.ts';
import { saveVariables } from '../core/account/local-api/save-variables.ts';
import { readStoredJson } from '../core/store/stored-json.ts';
import { flushLibrary, listBooks, openBook } from '../personal/reader/library/library.ts';
import { personaStatus, setPersonaTrait } from '../personal/style/persona/persona.ts';
import { listEdls, saveEdl } from '../studio/footage/store/edl-store.ts';
import type { FootageCache } from '../studio/footage/store/footage-cache.ts';
import { newEdl } from '../studio/footage/store/new-edl.ts';
import { SOURCES } from '../studio/sound/sources.ts';
import { myServices, setMyServices } from '../studio/sound/service/my-services.ts';
import { loadBrandKit, updateBrandKit } from '../studio/video/brand/brand-kit.ts';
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
import { keepRequest } from '../assistant/agent-voice/kept-requests.ts';
import { accessSwitches } from '../assistant/team/claude/switches.ts';
import { chatState, rememberPerson } from '../assistant/telegram/chat/person.ts';
import { setInFlight } from '../assistant/telegram/chat/in-flight.ts';
import { flushDataNow, readData } from '../core/store/data/data-file.ts';
import { upsertTranscript } from '../core/store/data/history.ts';
import { dataPath } from '../core/store/data-folder.ts';
import { getSettings, setSettings } from '../core/store/settings.ts';
import { unsaved } from '../core/store/file-troubles.ts';
import { canSealFiles, readSealedText } from '../core/store/sealed.ts';
import { finishLateWrites } from '../core/store/until-written.ts';
import { SnippetStore } from '../dictation/quillet/snippet-store.ts';
import { askChats, forgetAskChats } from '../personal/ask/chats/ask-chats.ts';
import { listPeople, savePerson } from '../personal/meetings/store/people.ts';
import { listMeetings, saveWrap } from '../personal/meetings/store/meetings.ts';
import {
  loadVoiceprint,
  saveVoiceprint,
  VOICEPRINT_MODEL,
} from '../personal/meetings/voices/voiceprint/voiceprint.ts';
import { addNoteReturning, listNotes } from '../personal/notes/store/notes.ts';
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
const sealed = () => new SealedRecord(path.join(server(), 'google.sealed'), Buffer.alloc(32, 7), 'grants');
const sealedWords = () => (sealed().read() || 'none').split(',');

/** What this installation is known by to others. It must stay the same. */
function identity(read: () => string): Store {
  let first = '';
  return {
    put(word) {
      if (word === 'first') first = read();
      return word === 'first';
    },
    shown: () => read() === first && 'first',
  };
}

/** Also what waits beside the file. */
const keptTexts = (name: string) => ['', '.late'].map((end) => readSealedText(dataPath(name + end)));

const checkpoints = () => createCheckpointStore(dataPath('agent-runs'));
const checkpoint = (id: string): RunCheckpoint => ({
  id,
  task: id,
  taskId: null,
  startedAt: 0,
  updatedAt: Date.now(),
  unattended: false,
  turns: [],
  todo: [],
  steps: [],
  notes: [],
  dollars: 0,
  workingMs: 0,
});

const footage = (name: string): FootageCache => ({
  v: 1,
  key: { bytes: 1, mtimeMs: 1 },
  path: `/${name}.mp4`,
  durationMs: 1000,
  width: 640,
  height: 360,
  fps: 25,
  hasAudio: false,
  segments: [],
  words: [],
  envelope: '',
  hopMs: 10,
  code: { lang: 'en', dir: 'ltr' } as FootageCache['code'],
  model: null,
  timings: { probeMs: 0, transcribeMs: 0 },
  createdAt: 0,
});

/** By the module that writes. */
const STORES: Readonly<Record<string, Store>> = {
  'abilities/browser/pairing/stored.ts': identity(bridgeToken),
  'core/account/device.ts': identity(deviceId),
  'assistant/telegram/relay/device.ts': identity(telegramDeviceId),
  'core/account/credentials.ts': {
    put: (token) => saveSignIn({ token, expiresAt: null, account: readAccount({}) }),
    shown: credentials,
    holdsOne: true,
  },
  'core/account/local-api/save-variables.ts': {
    put: (word) => saveVariables(dataPath(), { DORVANE_LLM_MODEL: word }),
    shown: () => readVariables(dataPath(), {})('DORVANE_LLM_MODEL'),
    holdsOne: true,
  },
  'abilities/coding/catalogue/updates.ts': {
    put: async (id) => {
      const tool = id === 'first' ? 'codex' : 'claude';
      return (await freshenCodingTool(tool, process.execPath, 1)).state !== 'skipped';
    },
    shown: () => {
      const stamps = asRecord(readStoredJson(dataPath('codeupdates.json'), isRecord));
      return [stamps.codex && 'first', stamps.claude && 'second'];
    },
  },
  'agent/loop/checkpoints/store.ts': {
    put(word) {
      checkpoints().save(checkpoint(word));
      return fs.existsSync(dataPath('agent-runs', `${word}.sealed`));
    },
    shown: () => checkpoints().list(),
  },
  'agent/memory/lives/contexts-file.ts': {
    put(word) {
      const file = readContextFile(memoryDir());
      writeContextFile(memoryDir(), assignSection(file, word, 'personal'));
    },
    shown: () => readContextFile(memoryDir()),
  },
  'agent/tools/prompt/stored-choices.ts': {
    put: (word) =>
      toolBlocksFor(word === 'first' ? 'never use Codex for coding' : 'never use Gemini for coding'),
    shown: () => loadChoices().map(({ tool }) => (tool === 'codex' ? 'first' : 'second')),
  },
  'assistant/telegram/chat/buttons.ts': {
    put(task) {
      addButton({ task });
      saveButtonsNow();
    },
    shown: () => loadButtons().snapshot(),
  },
  'personal/reader/library/library.ts': {
    async put(word) {
      const file = path.join(dataPath(), '..', `${word}.txt`);
      fs.writeFileSync(file, word);
      await openBook(file, 'text', 1);
      flushLibrary();
    },
    shown: listBooks,
  },
  'personal/style/persona/persona.ts': {
    put: (word) =>
      setPersonaTrait(word === 'first' ? 'length' : 'emoji', word === 'first' ? 'short' : 'none'),
    shown: () =>
      Object.keys(personaStatus().overrides).map((trait) => (trait === 'length' ? 'first' : 'second')),
  },
  'studio/footage/store/edl-store.ts': {
    put: (word) => saveEdl({ ...newEdl(footage(word)), id: word }),
    shown: listEdls,
  },
  'studio/sound/service/my-services.ts': {
    put: (word) => setMyServices([...myServices(), SOURCES[word === 'first' ? 0 : 1]?.id ?? '']),
    shown: () => myServices().map((id) => (id === SOURCES[0]?.id ? 'first' : 'second')),
  },
  'studio/video/brand/brand-kit.ts': {
    put: (word) => updateBrandKit(word === 'first' ? { name: word } : { voice: word }),
    shown: () => loadBrandKit(),
  },
  'work/jobs/folder/sealed-files.ts': {
    put: (word) => playedEngine().begin(planOf([{}]), word),
    shown: async () => (await restartedEngine()).engine.list(),
  },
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
  'abilities/background/apps/grants.ts': {
    put(word) {
      noteAdded(word, word);
      allowIntegration(word);
    },
    shown: () => ['first', 'second'].filter(isAllowed),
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
  'assistant/agent-voice/kept-requests.ts': {
    put: (mimeType) =>
      keepRequest({
        clip: { audioBuffer: Uint8Array.of(1), mimeType, durationMs: 1 },
        replyTo: null,
        saidAt: 1,
      }),
    shown: () => keptTexts('spoken-requests.sealed'),
  },
  'assistant/telegram/chat/in-flight.ts': {
    put: (task) => setInFlight({ runId: null, task, startedAt: 0, ar: false, queued: 0, bounds: {} }),
    shown: () => keptTexts('telegram-inflight.sealed'),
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
  'personal/meetings/voices/voiceprint/voiceprint.ts': {
    put: (createdAt) =>
      saveVoiceprint({ vector: [1], model: VOICEPRINT_MODEL, speechMs: 1, consistency: 1, createdAt }),
    shown: loadVoiceprint,
    holdsOne: true,
  },
  'personal/notes/store/notes.ts': { put: addNoteReturning, shown: listNotes },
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
function restart(): FakeHost {
  flushDataNow();
  finishLateWrites();
  const before = path.dirname(path.dirname(dataPath()));
  const next = `${before}-next`;
  fs.cpSync(before, next, { recursive: true });
  const { host, remove } = installFakeHost(next);
  onTestFinished(remove);
  forgetAskChats();
  return host;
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

test.each(Object.entries(STORES))('%s says so when its folder may only be read', async (_module, store) => {
  await putIn(store, 'first');
  restart();
  speedUpClock(3 * SECOND_MS);
  const told = vi.fn<() => void>();
  onTestFinished(unsaved.on(told));
  fillDisk(path.dirname(path.dirname(dataPath())), 'EACCES');
  if (await putIn(store, 'second')) await vi.waitFor(() => expect(told).toHaveBeenCalled());
});

/** The second copies of all stores, and what comes back by itself. */
const isSpare = (name: string) => /\.bak$|^(?:dorvane\.log|graph)/.test(name);

/** Access to something, which the user can give again. */
const GIVEN_AGAIN = [
  'abilities/browser/pairing/stored.ts',
  'abilities/connections/github/stored-connection.ts',
  'assistant/telegram/relay/device.ts',
  'core/account/credentials.ts',
  'core/account/local-api/save-variables.ts',
];
const OTHERS = [
  // Gone with the run that it belongs to.
  'agent/loop/checkpoints/store.ts',
  // Their second copies are the versions before, which have all but the last change.
  'core/store/data/data-file.ts',
  'core/store/settings-file.ts',
];
const KEPT = Object.entries(STORES).filter(([name]) => ![...GIVEN_AGAIN, ...OTHERS].includes(name));

test.each(KEPT)('%s loses nothing to a power cut', async (_module, store) => {
  await putIn(store, 'first');
  restart();
  for (const file of fs.readdirSync(dataPath(), { recursive: true, withFileTypes: true }))
    if (file.isFile() && !isSpare(file.name)) {
      const name = path.join(file.parentPath, file.name);
      fs.writeFileSync(name, Buffer.alloc(fs.statSync(name).size));
    }
  expect(JSON.stringify(await store.shown())).toContain('first');
});

test.each(Object.entries(STORES))(
  '%s loses nothing to a start with a locked keyring',
  async (_module, store) => {
    // Every start asks for the key.
    expect(canSealFiles()).toBe(true);
    await putIn(store, 'first');
    restart().encryption.isLocked = true;
    expect(canSealFiles()).toBe(false);
    await Promise.try(store.shown).catch(() => {});
    const isKept = await putIn(store, 'second');
    restart();
    await expectWords(store, isKept);
  },
);

/** What writes files of the program and is no store to be walked, with the reason. */
const NOT_WALKED: Readonly<Record<string, string>> = {
  // The way to keep things, with tests of their own.
  'core/store/data/data-recovery.ts': 'part of the data file, which is walked',
  'core/store/data/waiting-history.ts': 'a KeptState of what leaves a full history before the index has it',
  'work/tasks/host.ts': 'gives the store of long tasks its way to seal',

  // Made again when they are gone.
  'abilities/files/chunk-index/cache.ts': 'a cache',
  'abilities/mcp/cards/cards.ts': 'made from what the server offers',
  'core/net/connect/address-book.ts': 'a cache',
  'language/lexicon/library/cache.ts': 'a cache',
  'speech/synthesis/models/voice-cache.ts': 'a cache',
  'studio/footage/store/footage-cache.ts': 'a cache',
  'studio/music/library/index-file.ts': 'made from the music, by a worker process',
  'studio/video/sources/sidecar.ts': 'written beside a report, from it',
  'assistant/grow/day-card/service.ts': 'made once a day',
  'core/windows/brand-icon.ts': 'ships with the program',
  'core/windows/script-page.ts': 'an empty page',

  // Written once, for one thing, under a name of its own.
  'abilities/coding/jobs/job-folder.ts': 'a folder for each job',
  'agent/memory/sections/backups.ts': 'copies of what is walked',
  'agent/runs/voice-notes.ts': 'a file for each recording',
  'core/account/local-api/blank-settings.ts': 'a form to fill in, only where there is none',
  'core/telemetry/outbox/files.ts': 'a file for each report',
  'core/telemetry/outbox/batches.ts': 'a file for each batch',
  'core/telemetry/outbox/run-queue.ts': 'a file for each run',
  'dictation/pending/save.ts': 'a folder for each recording; recovery.test.ts fails its disk',
  'dictation/pending/jobs.ts': 'a folder for each recording; recovery.test.ts fails its disk',
  'dictation/pending/running-copy.ts': 'a second copy of a recording that is in memory',
  'personal/meetings/store/unread-audio.ts': 'a file for each piece of sound, which else stays in memory',
  'personal/style/assistants/import-file.ts': 'a file for each import',
  'shell/updates/install/hand-over.ts': 'a script for one installation',
  'studio/video-projects/flow/plan-video.ts': 'a record of how a video was planned',
  'studio/video-projects/projects/project-files.ts': 'a folder for each video',
  'studio/video-render/export/output-files.ts': 'a file for each video',
  'studio/video/model/telemetry.ts': 'what a video cost',

  // Notes of the program to itself. All that a lock or a full disk could cost is a repetition of something harmless.
  'abilities/browser/helper/record.ts': 'which browser connected last',
  'abilities/connections/obsidian/vault.ts': 'the path of a folder, which the user sees',
  'abilities/credentials/use/audit.ts': 'a log',
  'abilities/credentials/vault/import-logins.ts': 'which logins were copied into the wallet',
  'abilities/skills/own/review.ts': 'how many skills were taken',
  'agent/memory/start-up/into-sections.ts': 'that older facts were moved',
  'agent/runs/sweep.ts': 'that older logs were cleaned',
  'agent/store/task-state/live.ts': 'what ran last',
  'app/launch/install-count.ts': 'that the installation was counted',
  'assistant/own-settings/changes/change-log.ts': 'a log',
  'assistant/team/away/away.ts': 'what the server was sent',
  'assistant/team/workspace/invites.ts': 'which invitations were announced',
  'assistant/telegram/relay/say.ts': 'a KeptState of messages that need a bot',
  'core/telemetry/improvement/queue.ts': 'anonymous counts',
  'core/telemetry/skill-ledger.ts': 'anonymous counts',
  'shell/feedback/card/asking.ts': 'when feedback was asked for',
  'shell/feedback/reviews/review-requests.ts': 'when a review was asked for',
  'shell/settings/launch-at-login/startup-task.ts': 'what Windows was told',
  'shell/updates/marker.ts': 'the state of an update, which waits when it cannot be noted',
  'speech/quiet/mute-record.ts': 'that the speakers were muted',

  // The same few lines as their neighbours that are walked.
  'abilities/coding/records/saved-record.ts': 'held in memory, and written as a whole',
  'server/assistants/agent-routes.ts': 'read, changed and written within one request',
  'server/grow/grow-routes.ts': 'read, changed and written within one request',
};

const WRITES =
  /\b(?:KeptState|writeStoredJson|writeSealedFile|replaceSealedFile|writeSealedGently|writeFileAtomic|writeDurably)\b/;
/** Past the ways to keep things. */
const WRITES_BY_ITSELF = /\b(?:writeFile|appendFile)(?:Sync)?\(/;
const IN_DATA_FOLDER = /\bdataPath\(/;
const isWriter = (code: string) =>
  WRITES.test(code) || (WRITES_BY_ITSELF.test(code) && IN_DATA_FOLDER.test(code));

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
    return !/^core\/store\/[^/]+$/.test(name) && isWriter(fs.readFileSync(file, 'utf8'));
  });
  const listed = [...Object.keys(STORES), ...Object.keys(NOT_WALKED)];
  expect(writers.filter((name) => !listed.includes(name))).toEqual([]);
});
