// Holds every tool that the program registers to what the rest of the agent expects of it.
import fs from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../test/support/fake-host/use-fake-host.ts';
import { shippedPrompts } from '../../../test/support/prompts.ts';
import { usePowershell } from '../../../test/support/powershell/use-powershell.ts';
import { coverageOf, isObservation } from '../agent/reasoning/goal/coverage.ts';
import { extractJsonObject } from '../agent/reasoning/reply/json-object.ts';
import { describeStep, stepStatus } from '../agent/reasoning/reply/step-label.ts';
import { stepLooksUnexpected } from '../agent/model/thinking.ts';
import { readBackOf } from '../agent/loop/steps/evidence.ts';
import { agentSystemPrompt } from '../agent/loop/prompt/system-prompt.ts';
import { offLimits, placeOutside } from '../agent/safety/places.ts';
import { safeTwin } from '../agent/safety/shell/safe-twin.ts';
import { fullEntry, lineSentinel } from '../agent/tools/prompt/tool-index.ts';
import { readsConnector, risky } from '../agent/tools/guards.ts';
import { registeredTools } from '../agent/tools/registry.ts';
import type { Tool } from '../agent/tools/tool.ts';
import { orElse } from '../../shared/basics/attempt.ts';
import { lazy } from '../../shared/basics/lazy.ts';
import { asRecord, type UnknownRecord } from '../../shared/basics/records.ts';
import { toolUnavailable } from '../core/machine/capabilities.ts';
import { replacePlaceholders, writeReference } from '../core/routes/server-prompts.ts';
import { REGISTRATIONS } from './features.ts';

const host = useFakeHost({ os: 'win32' });
usePowershell();

const registerAll = lazy(() => {
  for (const register of REGISTRATIONS) register();
});

/** A path as the examples write them: "~/a.txt", or "D:\\a.txt". */
const EXAMPLE_PATH = /"(\w+)"\??:[^"{}]*"((?:~|[A-Z]:\\)[^"]*)"/g;

/** The arguments that hold a path in the tool's example, and that its `paths` does not tell of. */
function undeclaredPaths({ name, args }: Tool): string[] {
  const example = extractJsonObject(args) ?? '';
  const callWith = (key: string, path: string): UnknownRecord => {
    if (!example.includes(path)) return { [key]: path };
    const isOther = (value: unknown) => typeof value === 'string' && JSON.stringify(value) !== `"${path}"`;
    try {
      return asRecord(JSON.parse(example, (_key, value: unknown) => (isOther(value) ? '' : value)));
    } catch {
      return { [key]: path };
    }
  };
  return [...args.matchAll(EXAMPLE_PATH)].flatMap(([, key = '', path = '']) =>
    placeOutside([], name, callWith(key, path)) === undefined ? key : [],
  );
}

function faultsOf(tool: Tool): string[] {
  const faults: string[] = [];
  replacePlaceholders(fullEntry(tool) + (tool.integration ? '' : lineSentinel(tool.name)), (reference) => {
    if (!shippedPrompts().get(writeReference(reference)))
      faults.push(`no prompt ${writeReference(reference)}`);
    return '';
  });
  if (!/^(?:wait|[a-z]+\.[\w.-]+)$/.test(tool.name)) faults.push('not named family.verb');
  if (tool.actionClass === 'outward' && isObservation(tool.name))
    faults.push('acts outward, yet only observes');
  for (const key of undeclaredPaths(tool)) faults.push(`"${key}" is a path, and its paths leave it out`);
  return faults.map((fault) => `${tool.name}: ${fault}`);
}

test('every built-in tool has the prompts that it refers to, and tells all its places', () => {
  registerAll();
  expect(registeredTools().map((tool) => tool.name)).toContain('shell.run');
  expect(registeredTools().flatMap(faultsOf)).toEqual([]);
});

test.each([
  ['url.open', { url: 'https://www.example.com/search?q=red+pandas' }, 'open example.com — red pandas'],
  ['page.navigate', { url: 'https://example.com/' }, 'open example.com'],
  ['tabs.open', { url: `https://example.com/${'a'.repeat(40)}` }, `open example.com/${'a'.repeat(31)}…`],
  ['url.open', {}, 'open (nothing)'],
  ['app.open', { name: '', target: 'Spotify' }, 'open Spotify'],
  ['app.close', { name: {} }, 'close (no app named)'],
  ['files.write', { path: 'C:\\Notes/a.txt' }, 'save "a.txt"'],
  ['media.control', { command: ' Next ' }, 'skip to the next track'],
  ['media.control', { action: 'constructor' }, 'control the music'],
  ['page.click', { ref: 4 }, 'click on the page'],
  ['toString', {}, 'do one more step'],
])('%s %j is labelled %s', (tool, args, label) => {
  registerAll();
  expect(describeStep({ tool, args })).toBe(label);
  expect(stepStatus({ tool, args })).toBe(label[0]!.toUpperCase() + label.slice(1));
});

test('an "error" in what a tool only found is no trouble', () => {
  registerAll();
  const unexpected = ['docs.read', 'folders.search', 'page.click'].filter((tool) =>
    stepLooksUnexpected(tool, 'an error of form'),
  );
  expect(unexpected).toEqual(['page.click']);
});

test('only what reads, and no passwords, or reaches nobody else, goes ahead without a question', () => {
  registerAll();
  const calls: [tool: string, args: UnknownRecord, looks: boolean, asks: boolean][] = [
    ['gmail.messages', { action: 'List' }, true, false],
    ['gmail.messages', { action: 'draft' }, false, false],
    ['gmail.messages', { action: 'send' }, false, true],
    ['stripe.data', { what: 'payments' }, true, false],
    ['linkedin.posts', { action: 'post' }, false, true],
    ['notion.pages', {}, false, true],
    ['github.issues', { action: 'create' }, false, true],
    ['calendar.list', {}, true, false],
    ['gdocs.read', {}, true, false],
    ['gdocs.save', { text: 'a plan' }, false, false],
    ['files.read', {}, false, false],
    ['sheet.read', { path: '~/prices.xlsx' }, false, false],
    ['sheet.read', { path: '~/Passwords.xlsx' }, false, true],
    ['sheet.create', { path: '~/a.xlsx', from: '~/Passwords.csv' }, false, true],
    ['files.markdown', { path: '~/Passwords.xlsx' }, false, true],
    ['image.markup', { pdf: '~/backup-codes.pdf' }, false, true],
    ['image.markup', { pdf: '~/contract.pdf' }, false, false],
    ['office.excel', { action: 'read', path: '~/Passwords.xlsx' }, false, true],
    ['office.excel', { action: 'save', path: '~/Passwords.xlsx', as: '~/a.csv' }, false, true],
    ['office.excel', { action: 'save', path: '~/prices.xlsx', as: '~/a.csv' }, false, false],
  ];
  expect(calls.map(([tool, args]) => [tool, args, readsConnector(tool, args), risky(tool, args)])).toEqual(
    calls,
  );
});

test.each([
  ['type "%CD%\\..\\notes.txt"', 'files.read'],
  ['findstr TODO %CD%\\..\\notes.txt', 'files.find'],
  ['del notes.txt', undefined],
])('in place of asking about %j the model is sent to %s', (command, tool) => {
  registerAll();
  expect(/(\S+) needs no yes/.exec(safeTwin({ tool: 'shell.run', args: { command } }) ?? '')?.[1]).toBe(tool);
});

test('the success of every tool that reads its effect back is proof', () => {
  registerAll();
  const result = { ok: true, text: 'ok', unconfirmed: false };
  const verified = registeredTools().filter(({ name }) => coverageOf(name).kind === 'verified');
  const silent = verified.filter(
    ({ name }) => !readBackOf({ call: { tool: name, args: { action: 'create' } }, result }),
  );
  expect([verified.length > 30, silent.map(({ name }) => name)]).toEqual([true, []]);
});

const NAMES_A_PLACE =
  /^(?:.*path|.*file|folder|dir|cwd|out|output|image|media|audio|video|music|attach.*|logo|clips?)s?$/i;

/** Named like a place of this computer, and none that the file guard could judge by itself. */
const NOT_PLACES: [tool: RegExp, why: string][] = [
  [/^code\.open file$/, 'lies in the folder, and the tool puts it to the guard there'],
  [/^folders\.\w+ (?:folder|file)$/, 'the name of a document folder, and of what it holds'],
  [/^obsidian\.notes folder$/, 'lies in the vault, which the tool does not leave'],
  [/^pdf\.images image$/, "a picture's number"],
  [/^video\.make music$/, 'whether there is any'],
  [/^(?:dropbox\.files|github\.code) path$/, 'lies with the service'],
  [/^(?:figma\.files|google\.drive) file$/, 'lies with the service'],
];

test('every tool that takes a place refuses a guarded one, however it is written', () => {
  registerAll();
  host().app.os = 'linux';
  const { home } = host().app.paths;
  const secret = path.join(home, '.ssh', 'id_rsa');
  fs.mkdirSync(path.dirname(secret), { recursive: true });
  fs.writeFileSync(secret, 'a private key');
  fs.symlinkSync(path.dirname(secret), path.join(home, 'shelf'));
  const spellings = [secret, '~/desk/../.ssh/id_rsa', '~/shelf/id_rsa', '~/shelf/new/file'];

  const faults: string[] = [];
  let guarded = 0;
  for (const { name, args } of registeredTools()) {
    const example = extractJsonObject(args) ?? '';
    const keys = new Set(Array.from(args.matchAll(/"(\w+)"\s*\??:/g), ([, key = '']) => key));
    for (const key of keys) {
      // Also where it lies deeper in the arguments.
      const callWith = (place: string) => ({
        [key]: place,
        ...asRecord(
          orElse(() => JSON.parse(example, (at, value: unknown) => (at === key ? place : value)), null),
        ),
      });
      const open = spellings.filter((place) => !offLimits(name, callWith(place)));
      if (open.length === 0) guarded++;
      else if (open.length < spellings.length) faults.push(`${name} ${key} takes ${open.join(', ')}`);
      else if (NAMES_A_PLACE.test(key) && !NOT_PLACES.some(([known]) => known.test(`${name} ${key}`)))
        faults.push(`${name} ${key} is put to no guard`);
    }
  }
  expect(faults).toEqual([]);
  expect(guarded).toBeGreaterThan(40);
});

test.each(['win32', 'linux'] as const)('on %s the agent is sent to no tool that is missing there', (os) => {
  registerAll();
  host().app.os = os;
  const prompt = replacePlaceholders(
    agentSystemPrompt(),
    (reference) => shippedPrompts().get(writeReference(reference)) ?? '',
  );
  const named = new Set(prompt.match(/\b[a-z]+\.[a-z]+(?:-[a-z]+)*\b/g));
  expect(named).toContain('page.read');
  const registered = registeredTools().map(({ name }) => name);
  const families = new Set(registered.map((name) => name.split('.')[0]));
  const missing = [...named].filter(
    (name) => families.has(name.split('.')[0]) && (!registered.includes(name) || toolUnavailable(name)),
  );
  expect(missing).toEqual([]);
});
