import { existsSync, readFileSync } from 'node:fs';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { toolContext } from '../../../../test/support/agent/tools.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { securityPatch } from '../../../shared/agent/safety/approval-levels.ts';
import { applyLexicon } from '../../language/lexicon/apply/apply-lexicon.ts';
import type { RunSession } from '../../agent/loop/session.ts';
import { stepObservers } from '../../agent/loop/slots.ts';
import { tombstones } from '../../agent/memory/facts/agent-facts.ts';
import { memoryFacts } from '../../agent/memory/service/page-facts.ts';
import { memoryTools } from '../../agent/memory/tools.ts';
import { saveMemory } from '../../agent/memory/service/save.ts';
import { listTasks, saveTask } from '../../agent/store/routines.ts';
import { findTool } from '../../agent/tools/registry.ts';
import { needsMachine, risky } from '../../agent/tools/guards.ts';
import type { ToolContext } from '../../agent/tools/tool.ts';
import { readData } from '../../core/store/data/data-file.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { getSettings, setSettings } from '../../core/store/settings.ts';
import { addWord, dictionaryWords } from '../../language/lexicon/handlers/dictionary.ts';
import { lexicon } from '../../language/lexicon/loaded.ts';
import { recordRule } from '../../language/lexicon/records/rules.ts';
import { VIEWS } from '../../../ui/app/views.ts';
import { sectionForRoute } from '../../../ui/shell/settings/sections.ts';
import { viewTables } from '../../../ui/shell/views.ts';
import { runAction } from '../commands/run/run-action.ts';
import { resolveVoiceShortcut } from '../commands/shortcuts/service.ts';
import { parseStep } from '../agent-voice/live/parse-step.ts';
import { songInterceptor } from '../agent-voice/quick-requests.ts';
import { commandContext } from '../commands/recognise/context.ts';
import { importSourcesFrom } from './memory-import.ts';
import { DORVANE_PAGES, MAIN_PAGES, resolvePage } from './pages.ts';
import { registerOwnSettings } from './register.ts';
import { stateForTask } from './state.ts';

const host = useFakeHost({ os: 'win32' });

beforeEach(() => registerOwnSettings());

function call(tool: string, args: UnknownRecord, context: Partial<ToolContext> = {}) {
  return findTool(tool)!.run(args, toolContext({ runId: 'run-1', ...context }));
}

const textOf = async (...given: Parameters<typeof call>) => (await call(...given)).text;
const undo = () => textOf('dorvane.settings', { action: 'undo' });
const set = (setting: string, value: unknown) => call('dorvane.settings', { setting, value });
const list = (name: string, action: string, args: UnknownRecord = {}, context: Partial<ToolContext> = {}) =>
  textOf('dorvane.lists', { list: name, action, ...args }, context);

const journal = () =>
  readFileSync(dataPath('dorvane-changes.jsonl'), 'utf8')
    .trim()
    .split('\n')
    .map((line) => JSON.parse(line) as UnknownRecord);

describe('settings', () => {
  test('are changed, told, and put back one by one', async () => {
    const before = getSettings();
    expect(await set('cleanup', 'deep')).toMatchObject({
      ok: true,
      text: 'Changed dictation cleanup to Deep (it was Instant). Say "undo" to switch back.',
      value: { control: 'Dictation cleanup', value: 'Deep' },
    });
    expect((await set('cleanup', 'deep')).text).toBe(
      'Dictation cleanup is already Deep (Settings → Text). Nothing changed.',
    );
    await set('app.language', 'arabic');
    await set('keys.read', 'ctrl alt F9');
    expect(getSettings()).toMatchObject({ uiLanguage: 'ar', readHotkey: 'ctrl+alt+f9' });
    expect(journal()[0]).toMatchObject({ run: 'run-1', setting: 'dictation.cleanup', to: 'deep', ok: true });

    expect(await undo()).toBe('Undone: Read aloud shortcut is back to Ctrl+Alt+K.');
    await undo();
    await undo();
    expect(getSettings()).toEqual(before);
    expect(await undo()).toBe("FAILED: there is no change of Dorvane's to undo.");
  });

  test('come back as they were stored, beside what the user has changed since', async () => {
    setSettings({
      ...securityPatch('every'),
      language: { mode: 'pinned', languages: ['fr'], primary: 'fr', secondary: 'fr' },
    });
    const before = getSettings();
    await set('agent.askFirst', 'off');
    await set('dictation.languages', 'english and arabic');
    await set('meetings.autoDetect', 'off');
    setSettings({ meet: { selfName: 'Rowan' } });
    for (let change = 0; change < 3; change++) await undo();
    expect(getSettings()).toEqual({ ...before, meet: { ...before.meet, selfName: 'Rowan' } });
  });

  test.each([
    ['update gate', 'off', 'Updates are not something'],
    ['keys.read', 'ctrl+alt+v', 'is already Dorvane clipboard'],
    ['bar size', '4', 'Bar size goes from 0.75× to 1.75×'],
  ])('%s as %j is refused', async (setting, value, why) => {
    const before = getSettings();
    const result = await set(setting, value);
    expect(result).toMatchObject({ ok: false, text: expect.stringContaining(why) });
    expect(getSettings()).toEqual(before);
    expect(await undo()).toContain('no change');
  });

  test('what makes the agent ask less or see more is asked about, also when it comes by an undo', async () => {
    setSettings({ ...securityPatch('sends'), agentMode: 'agent', watchNotifications: false });
    const asks = (setting: string, value: unknown) => risky('dorvane.settings', { setting, value });
    expect(
      [
        ['agent.askFirst', 'off'],
        ['agent.security', 'money'],
        ['meetings.autoDetect', 'on'],
        ['notifications.watch', 'on'],
      ].filter(([setting = '', value]) => !asks(setting, value)),
    ).toEqual([]);
    expect([asks('agent.security', 'every'), asks('cleanup', 'deep')]).toEqual([false, false]);
    const read = await textOf('dorvane.settings', { action: 'read', setting: 'agent.security' });
    expect(read).toContain('money = Only ask for payments and deletes)');
    await set('agent.security', 'every');
    expect(risky('dorvane.settings', { action: 'undo' })).toBe(true);
  });

  test('the account is left to the user', async () => {
    const ask = (action: string, userWords: string) => textOf('dorvane.settings', { action }, { userWords });
    expect(await ask('signout', 'tidy up')).toContain('Signing out happens only when the user asks');
    expect(await ask('sign-out', 'sign me out')).toContain('not something the agent does');
    expect(await ask('export', '')).toContain('Exporting data happens only when');
    expect(await ask('delete-account', 'delete my account')).toContain('they press it themselves');
    expect(journal().map(({ account, done }) => [account, done])).toEqual([
      ['signout', false],
      ['delete-account', false],
    ]);
  });
});

describe('lists', () => {
  test('a word that was there keeps what it had, whichever change is undone', async () => {
    addWord('Quinoa');
    const [entry] = lexicon().entries;
    entry!.variants.push('keen wah');
    recordRule(lexicon(), 'keen war', 'Quinoa', { source: 'manual', entryId: entry!.id, threshold: 1 });
    const before = structuredClone({ entry, rules: lexicon().rules });
    const now = () => ({
      entry: lexicon().entries.find(({ id }) => id === entry!.id),
      rules: lexicon().rules,
    });

    expect(await list('Words', 'ADD', { term: 'quinoa' })).toContain('Added "quinoa" to the dictionary');
    expect(await undo()).toBe('Undone: "quinoa" is out of the dictionary.');
    expect(now()).toEqual(before);
    const written = (text: string) => applyLexicon(text, structuredClone(lexicon())).text;
    addWord('Zara');
    for (const [term, wrong] of [
      ['Zahra', 'Zara'],
      ['Katrin', 'Catherine'],
    ])
      expect(await list('dictionary', 'add', { term, wrong })).toContain(`write it instead of "${wrong}"`);
    expect(written('Zara is here, and so is Catherine.')).toBe('Zahra is here, and so is Katrin.');
    await undo();
    await undo();
    expect(written('Zara is here, and so is Catherine.')).toBe('Zara is here, and so is Catherine.');
    expect(await list('dictionary', 'remove', { term: 'QUINOA' })).toContain('Removed "Quinoa"');
    expect(dictionaryWords()).not.toContain('Quinoa');
    await undo();
    expect(now()).toEqual(before);
  });

  test('snippets are added, changed, removed and put back', async () => {
    const before = readData().snippets;
    await list('snippets', 'add', { trigger: 'my address', text: '1 Mill Lane' });
    const [added] = readData().snippets;
    expect(await list('snippet', 'add', { trigger: 'My “address”', text: 'x' })).toContain(
      'already a snippet',
    );
    await list('snippets', 'edit', { trigger: 'my address', text: '2 Mill Lane' });
    await list('snippets', 'remove', { trigger: 'my address' });
    expect(readData().snippets).toEqual(before);
    await undo();
    expect(await undo()).toBe('Undone: the snippet "my address" is as it was.');
    expect(readData().snippets).toEqual([added, ...before]);
    expect(await list('snippets', 'run', { trigger: 'my address' })).toContain(
      '[BAD_ARGS]: list is dictionary',
    );
  });

  test('a command that an agent made is shown before it first runs, whichever run starts it', async () => {
    const phrase = 'open standup';
    const steps = [{ kind: 'wait', ms: 0 }];
    await list('commands', 'add', { phrases: [phrase], steps });
    const confirm = vi.fn(async () => false);
    const run = (runId: string) => list('commands', 'run', { phrase }, { runId, confirm });
    expect([await run('run-1'), await run('run-2')]).toEqual(
      Array(2).fill(expect.stringContaining('DECLINED')),
    );
    // Said by the user, it has its question too.
    host().dialogs.chosenButton = 1;
    expect(resolveVoiceShortcut(phrase)?.steps).toEqual([]);
    confirm.mockResolvedValue(true);
    expect([await run('run-2'), await run('run-3')]).toEqual(
      Array(2).fill(expect.stringContaining('Ran the')),
    );
    expect(confirm).toHaveBeenCalledTimes(3);
    const machine = (action: string) => needsMachine('dorvane.lists', { list: 'Commands', action });
    expect([machine('run'), machine('add')]).toEqual([true, false]);
    await undo();
    expect(readData().voiceShortcuts).toEqual([]);
  });

  test('a named agent leaves nothing behind that is free of its limits', async () => {
    const scopes = { scopes: { apps: [], browser: false, files: false, folders: [] }, folderPaths: [] };
    const bounds = { scopes } as unknown as ToolContext['bounds'];
    const schedule = { kind: 'daily', time: '08:30' };
    const routine = { phrases: ['morning report'], instruction: 'Write the report' };
    expect(await list('commands', 'add', { phrases: ['x'], steps: [] }, { bounds })).toContain(
      'may not make',
    );
    expect(await list('routines', 'add', { ...routine, schedule }, { bounds })).toContain('may not schedule');
    expect(await list('routines', 'add', routine, { bounds })).toContain('Made an agent routine');
  });

  test('a scheduled routine is held to its run, and comes back with what its runs left', async () => {
    const routine = { phrases: ['morning report'], instruction: 'Write the report' };
    const schedule = { kind: 'daily', time: '08:30' };
    await list(
      'routines',
      'add',
      { ...routine, schedule },
      { bounds: { askFirst: true, sendsTo: ['a@example.com'] } },
    );
    const [task] = listTasks();
    expect(task).toMatchObject({ bounds: { askFirst: true }, sendsTo: ['a@example.com'] });
    saveTask({ ...task!, lastResult: 'sent' });
    await list('routines', 'delete', { phrase: 'morning report' });
    expect(listTasks()).toEqual([]);
    await undo();
    expect(listTasks()).toMatchObject([{ lastResult: 'sent', sendsTo: ['a@example.com'] }]);
  });

  test('facts are forgotten and remembered again, and an updated one keeps its words', async () => {
    const texts = () => memoryFacts().map(({ text }) => text);
    saveMemory([{ text: 'Rowan likes tea.', source: 'typed', sensitiveOk: true }]);
    expect(await list('memory', 'remove', { text: 'rowan likes tea' })).toContain('Forgot: rowan likes tea.');
    expect([texts(), tombstones().length]).toEqual([[], 1]);
    await undo();
    expect([texts(), tombstones().length]).toEqual([['Rowan likes tea.'], 0]);

    await list('memories', 'add', { text: 'Rowan likes tea' });
    await undo();
    expect(texts()).toEqual(['Rowan likes tea.']);

    setIncognito(true);
    expect(await list('facts', 'remove', { text: 'Rowan likes tea.' })).toContain('Incognito is on');
    const change = { op: 'remove', fact: 'Rowan likes tea.' };
    expect(await textOf('memory.edit', { changes: [change] })).toContain('Incognito is on');
    setIncognito(false);
    expect(await textOf('memory.edit', { changes: [change] })).toContain('Changed memory (1 change)');
    expect(await textOf('memory.edit', { action: 'undo' })).toContain('memory is back');
    expect(texts()).toEqual(['Rowan likes tea.']);

    // "Undo" means the memory, and not the setting that was changed before.
    await set('sounds', false);
    const edited = { op: 'edit', fact: 'Rowan likes tea.', text: 'Rowan likes coffee.' };
    await textOf('memory.edit', { changes: [edited] });
    expect(texts()).toEqual(['Rowan likes coffee.']);
    expect(await undo()).toContain('memory is back');
    expect(texts()).toEqual(['Rowan likes tea.']);
    await memoryTools[0]?.run({ text: 'Rowan plays the oud.' }, toolContext());
    expect(await undo()).toBe('Undone: forgot "Rowan plays the oud.".');
    expect(await textOf('memory.edit', { changes: Array(301).fill(change) })).toContain('at most 300');
  });
});

test.each([
  ['the sounds tab', 'settings/sounds'],
  ['settings/sounds', 'settings/sounds'],
  ['sounds settings', 'settings/sounds'],
  ['voice and languages pane', 'settings/voice-and-languages'],
  ['the keyboard shortcuts', 'settings/keys'],
  ['dictation.cleanup', 'settings/text'],
  ["Dorvane's snippets page", 'snippets'],
  ['meetings/people', 'people'],
  ['connections', 'integrations'],
  ['agent', 'agent'],
  ['agent settings', 'settings/agent'],
  ['إعدادات الصوت واللغات', 'settings/voice-and-languages'],
  ['Slack', undefined],
])('%j is the page %s', (name, id) => expect(resolvePage(name)?.id).toBe(id));

test.each([
  ['open my notes', 'Opened Notes', ['/notes']],
  ['go to the wallet, please', 'Opened Wallet', ['/wallet']],
  ['افتح ملاحظاتي', 'Opened Notes', ['/notes']],
  ['اعرض لي صفحة القاموس', 'Opened Dictionary', ['/dictionary']],
  // Those of Windows, where there are any.
  ['open the settings', 'Opened Settings', ['ms-settings:', '/settings']],
  ["open Dorvane's settings", 'Opened Settings', ['/settings']],
  ['open Spotify', 'Opened Spotify', ['Spotify', 'Spotify', 'https://open.spotify.com/']],
  ['start meeting', 'Opened Meeting', ['meeting', 'meeting']],
])('live voice opens "%s" as %j', (sentence, label, targets) => {
  const plan = parseStep(sentence, commandContext(null));
  expect([plan?.label, plan?.steps.map(({ target }) => target)]).toEqual([label, targets]);
});

test('live voice shows the page itself', async () => {
  expect(await runAction(parseStep('افتح الملاحظات', commandContext(null))!)).toMatchObject({ ok: true });
  expect(host().windows.named('main-window')?.page).toMatchObject({ route: '/notes' });
});

test('every page that it can open is built, so that none falls back to another', () => {
  viewTables.fill(VIEWS);
  for (const { route, label } of DORVANE_PAGES) {
    const [, page = '', pane] = route.split('/');
    expect(Object.keys(VIEWS.pages)).toContain(page);
    if (page === 'settings' && pane) expect(label).toBe(`Settings → ${sectionForRoute(route.slice(1))}`);
  }
});

test.each([
  "open Dorvane's settings",
  'open the snippets page',
  'start Dorvane at login',
  'open my mail and answer Sara',
  'open the last file I downloaded',
])('%j goes to the agent, and not to an app of that name', (request) =>
  expect(songInterceptor(request)).resolves.toBe(false),
);

test('opens a page, and explains itself by the keys that are set', async () => {
  expect(await textOf('dorvane.open', { page: 'voice shortcuts' })).toBe(
    'Opened Dorvane on Voice shortcuts.',
  );
  expect(host().windows.named('main-window')?.page).toMatchObject({ route: '/voice-shortcuts' });
  setSettings({ readHotkey: '' });
  expect(await textOf('dorvane.help', { question: 'how do I start dictating' })).toMatch(
    /^Dictation: .*Ctrl\+Space.*it is on\.$/,
  );
  expect(await textOf('dorvane.help', { question: 'Dictation always writes Zara instead of Zahra' })).toMatch(
    /^Dictionary: .*say both/,
  );
  expect(await textOf('dorvane.help', { question: 'what reads aloud to me, and read aloud keys' })).toContain(
    'not set',
  );
  const everything = await textOf('dorvane.help', {});
  expect(everything).not.toMatch(/[{}]|undefined/);
  for (const { label } of MAIN_PAGES) expect(everything).toContain(label);
});

test('reads the assistants to import from as the model may write them', () => {
  expect(importSourcesFrom('ChatGPT, Claude')).toEqual(['chatgpt', 'claude']);
  expect(importSourcesFrom(['claude', 'Claude', 'Bard'])).toEqual(['claude', 'gemini']);
  expect(importSourcesFrom('chatgpt and claude')).toBeNull();
  expect(importSourcesFrom(undefined)).toEqual(importSourcesFrom('all'));
});

test('tells a request about Dorvane its state', async () => {
  expect(stateForTask('what is the weather')).toBe('');
  await set('sounds.on', 'off');
  vi.useFakeTimers({ now: Date.now() + 3 * MINUTE_MS, toFake: ['Date'] });
  const state = stateForTask('turn the beeps on');
  vi.useRealTimers();
  expect(state).toContain('Last Dorvane change, 3 min ago: Changed sounds to Off');
  expect(state).toContain('Dorvane settings this names');
  expect(state).toContain('sounds.on = Off [on | off] — Sounds');
  expect(stateForTask('open the integrations page in Dorvane')).toContain('Connected: nothing yet.');
  expect(existsSync(dataPath('dorvane-changes.jsonl'))).toBe(true);

  expect(stateForTask('undo that')).toContain('Last Dorvane change');
  const observe = stepObservers.get('ownSettings')!;
  observe({} as RunSession, { tool: 'text.type', args: { text: 'Hello' } }, { ok: true, text: '' });
  expect(stateForTask('undo that')).toBe('');
});
