// A page can pass anything. Every handler that takes arguments is called with values of the wrong type.
// A rejection or an exception that nothing handles fails the test run by itself.
import fs from 'node:fs';
import path from 'node:path';
import { expect, test, vi } from 'vitest';
import { useLocalApi } from '../../../test/support/local-api/use-local-api.ts';
import { transcript } from '../../../test/support/dictation/transcripts.ts';
import { errorMessage } from '../../shared/basics/errors.ts';
import { HOUR_MS } from '../../shared/basics/time.ts';
import { lazy } from '../../shared/basics/lazy.ts';
import { asList, asRecord, isRecord, parseJson } from '../../shared/basics/records.ts';
import { CHANNELS, type PageBridge } from '../../shared/bridge/contract.ts';
import { MAIN_ONLY } from '../../shared/bridge/main-only.ts';
import { upsertTask } from '../work/routines/routine-list.ts';
import { bridgeReceiver, handledChannels } from '../core/bridge/handle.ts';
import { upsertTranscript } from '../core/store/data/history.ts';
import { getSettings } from '../core/store/settings.ts';
import { REGISTRATIONS } from './features.ts';
import { QUIT_STEPS } from './quit-steps.ts';
import { runSteps } from './steps.ts';

const api = useLocalApi();

const WRONG_FIELDS = { id: 7, name: 7, text: [], hotkey: 7, language: 'en', barPosition: { x: 'left' } };
const WRONG_EDIT = { ...WRONG_FIELDS, id: 'shelf', instruction: 7, enabled: 'no', schedule: 42 };
const WRONG_VALUES = [undefined, null, 42, [[7]], WRONG_FIELDS, WRONG_EDIT];
/** For an edit of something that exists. */
const WRONG_EDITS = [42, WRONG_FIELDS];

/** These answer `ok` whatever they are given, because a value that they cannot use has a meaning. */
const TAKES_ANYTHING = [
  // A folder that is not there counts as removed, and no files as added.
  'knowledge:remove',
  'knowledge:add-paths',
  // Their options, and each of the consents, may be left out.
  'account:signin',
  'account:consent',
  'shortcuts:test',
  'knowledge:pick-files',
  'knowledge:open',
  // Anything but true means "off".
  'privacy:dataset',
  'grow:emails',
  // An unknown model means the default one.
  'local:download',
];

/** One of the wrong values is a right one for them: a number, none for the usual kind, or any text for a name. */
const CHANGES = ['agent:speech-rate', 'reminders:snooze', 'notes:promote', 'meet:name-person'];

/** How the engine words a handler's stumble over its argument, as opposed to a refusal of our own. */
const STUMBLE = /Cannot (?:read|destructure|convert)|is not (?:a function|iterable)|Received /;

/** Encrypted as a whole. The account is read back instead. */
const SEALED_FILE = 'credentials.json';

/** The number of arguments that crosses each channel of a table. */
function argumentCounts(table: unknown): [channel: string, count: number][] {
  const { kind, channel, outgoing } = asRecord(table);
  if (typeof kind !== 'string') return Object.values(asRecord(table)).flatMap(argumentCounts);
  if (typeof outgoing !== 'function') return [];
  const sent: unknown = Reflect.apply(outgoing, undefined, [{ pathForFile: () => '' }, [], [], []]);
  return [[String(channel), asList(sent).length]];
}

function damagedFiles(folder: string): string[] {
  return fs.readdirSync(folder, { recursive: true, encoding: 'utf8' }).filter((name) => {
    if (!name.endsWith('.json') || name === SEALED_FILE) return name.includes('.damaged-');
    return parseJson(fs.readFileSync(path.join(folder, name), 'utf8')) === undefined;
  });
}

const registerAll = lazy(() => {
  for (const register of REGISTRATIONS) register();
});

/** The whole program's handlers, with no way out of this process but loopback. */
function openProgram() {
  vi.stubEnv('DORVANE_OUTSIDE_ORIGIN', 'http://127.0.0.1:9');
  vi.stubEnv('PATH', '');
  vi.stubEnv('DISPLAY', undefined);
  registerAll();
  const { host } = api();
  const window = host.windows.create({ name: 'test-page', kind: 'framed' });
  const sender = { url: `${host.windows.bundleUrl()}#/`, window };
  const call = (channel: string, ...args: unknown[]) => bridgeReceiver.call(sender, channel, args);
  return { host, page: host.openPage(window), call };
}

/** Something of the user's in every feature that lists what it holds. */
async function useEverything(page: PageBridge): Promise<void> {
  const dueAt = Date.now() + HOUR_MS;
  upsertTranscript(transcript('kept'));
  upsertTask({
    id: 'shelf',
    name: 'Shelf',
    instruction: 'tell me about the shelf',
    schedule: { kind: 'daily', time: '09:00' },
    unattended: true,
    enabled: true,
    createdAt: '',
  });
  await page.snippets.add('my address', '12 Elm Road');
  await page.dictionary.add('Zorblax');
  await page.lexicon.add('Blorbington');
  await page.notes.add('Buy milk', 'typed');
  await page.reminders.add({ text: 'Stretch', dueAt });
  await page.alarms.add({ label: 'Bread', dueAt });
  await page.memory.addFact('I drink tea');
  await page.knowledge.create({ name: 'Garden', kind: 'client', note: '' });
  await page.meet.addRule('Write dates in full');
  await page.voiceShortcuts.add({
    phrases: ['garden plan'],
    steps: [{ kind: 'url', target: 'https://example.com/' }],
    enabled: true,
  });
  await page.claudeAccess.createToken({ label: 'Laptop', scopes: ['read'] });
  await page.agent.logins.save({ host: 'shop.example.com', secret: 'a password' });
  await page.credentials.create({
    type: 'login',
    label: 'Shop',
    origin: 'https://shop.example.com',
    fields: { username: 'sam', password: 'a password' },
    fieldPermissions: [],
    requiresUserAuth: false,
  });
}

/** The ids of whatever these lists hold. */
function idsIn(value: unknown): string[] {
  if (Array.isArray(value)) return value.flatMap(idsIn);
  if (!isRecord(value)) return [];
  return [...(typeof value.id === 'string' ? [value.id] : []), ...Object.values(value).flatMap(idsIn)];
}

/** An edit that changes nothing may still count as one. */
function withoutTimes(value: unknown): string {
  return JSON.stringify(value, (key, held: unknown) => (key.startsWith('updated') ? '' : held));
}

const LISTS = [
  'history:list',
  'snippets:list',
  'dictionary:list',
  'lexicon:snapshot',
  'shortcuts:list',
  'routines:list',
  'agent:tasks',
  'agent:logins',
  'credentials:list',
  'jobs:list',
  'notes:list',
  'reminders:list',
  'alarms:list',
  'memory:list',
  'knowledge:list',
  'meet:rules',
  'meet:people-list',
  'claude:get',
  'persona:status',
  'read:books',
  'mcp:connectors',
];

test('no handler stumbles over wrong-typed arguments, calls them a success or loses data to them', async () => {
  const { host, page, call } = openProgram();
  await useEverything(page);
  const counts = new Map(argumentCounts({ CHANNELS, MAIN_ONLY }));
  const listed = () => Promise.all(LISTS.map((list) => call(list)));
  const usersData = async () => withoutTimes([getSettings(), await listed()]);
  const ids = [...new Set((await listed()).map(idsIn).flatMap((found) => [found[0], found.at(-1)]))].filter(
    (id) => id !== undefined,
  );
  const account = await call('account:get');

  async function faultOf(channel: string, args: unknown[]): Promise<string | undefined> {
    try {
      const answer = await call(channel, ...structuredClone(args));
      const succeeded = isRecord(answer) && (answer.ok === true || answer.success === true);
      return succeeded && !TAKES_ANYTHING.includes(channel) ? 'answered a success' : undefined;
    } catch (error) {
      return STUMBLE.test(errorMessage(error)) ? errorMessage(error) : undefined;
    }
  }

  const faults: string[] = [];
  const channels = handledChannels().filter((channel) => counts.get(channel) !== 0);
  expect(channels).toContain('settings:set');
  for (const channel of channels) {
    const count = counts.get(channel) ?? 1;
    // An edit only looks at its other arguments once the first names something that exists.
    const existing = count > 1 && !channel.endsWith(':add') ? ids : [];
    const tries = [
      ...WRONG_VALUES.map((wrong) => [wrong, wrong]),
      ...existing.flatMap((id) => WRONG_EDITS.map((wrong) => [id, wrong])),
    ];
    const before = await usersData();
    for (const [first, wrong] of tries) {
      const args = [first, ...Array.from({ length: count - 1 }, () => wrong)];
      const fault = await faultOf(channel, args);
      if (fault) faults.push(`${channel} ${JSON.stringify(args)}: ${fault}`);
    }
    if (!CHANGES.includes(channel) && (await usersData()) !== before)
      faults.push(`${channel}: changed the data`);
  }

  expect.soft(await call('account:get')).toEqual(account);
  await runSteps(QUIT_STEPS);
  expect(faults).toEqual([]);
  expect(damagedFiles(host.app.paths.userData)).toEqual([]);
});
