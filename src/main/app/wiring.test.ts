// Holds the program to its own tables: every channel is answered, pushed on and listened to, every slot is filled,
// every tool that the program speaks of exists, and what nothing reaches says so.
import fs from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../test/support/fake-host/use-fake-host.ts';
import { shippedPrompts } from '../../../test/support/prompts.ts';
import { lazy } from '../../shared/basics/lazy.ts';
import { asRecord } from '../../shared/basics/records.ts';
import { declaredSlots } from '../../shared/basics/slot.ts';
import { CHANNELS } from '../../shared/bridge/contract.ts';
import { MAIN_ONLY } from '../../shared/bridge/main-only.ts';
import { registeredTools } from '../agent/tools/registry.ts';
import { handledChannels } from '../core/bridge/handle.ts';
import { REGISTRATIONS } from './features.ts';

/** Pushes that have one end on purpose. */
const ONE_ENDED = {
  // The bar shows no words before they are final, and nothing of the route that they took.
  'transcript:partial': 'no listener',
  'transcript:final-correction': 'no listener',
  'transcript:route': 'no listener',
  // The bar is always horizontal.
  'pill:orientation': 'no listener',
  // No page reviews the imports, which wait until they are asked for.
  'memory:import-progress': 'no listener',
  // A recovered dictation is announced in the bar's status line.
  'transcript:recovered': 'no sender, no listener',
};

useFakeHost({ os: 'win32' });

interface Member {
  kind: string;
  channel: string;
  /** As a page writes it, such as `agent.onDesk`. */
  name: string;
}

function membersOf(table: unknown, names: string[] = []): Member[] {
  const { kind, channel } = asRecord(table);
  if (typeof channel !== 'string')
    return Object.entries(asRecord(table)).flatMap(([name, entry]) => membersOf(entry, [...names, name]));
  return kind === 'local' ? [] : [{ kind: String(kind), channel, name: names.slice(-2).join('.') }];
}

/** The files that ship from a folder of `src`. */
function filesOf(folder: string): string[] {
  const root = path.join(import.meta.dirname, '../..', folder);
  return fs
    .readdirSync(root, { recursive: true, encoding: 'utf8' })
    .filter((name) => /(?<!\.test)\.tsx?$/.test(name) && !name.includes('fixtures'))
    .map((name) => path.join(root, name));
}

/** A file's code, without its comments. */
function codeOf(file: string): string {
  return fs.readFileSync(file, 'utf8').replaceAll(/^\s*(?:\/\/|\/?\*).*/gm, '');
}

/** Where the program, its workers, its pages and the browser helper begin. */
const ENTRIES = [
  /main\/app\/entry\//,
  /preload\.ts$/,
  /page-script\.ts$/,
  /ui\/(main\.tsx|render\/main\.ts)$/,
  /extension\/\w+\/main\.ts$/,
  /\.(worker|worklet|ar)\.ts$/,
];

const sourceOf = (folder: string) => filesOf(folder).map(codeOf).join('\n');

const MAIN_SOURCE = sourceOf('main');

/** Once, because a tool cannot be registered twice. */
const registered = lazy(() => {
  for (const register of REGISTRATIONS) register();
  const filled = declaredSlots.filter((slot) => !slot.isEmpty).map(({ name }) => name);
  return { handled: handledChannels(), tools: registeredTools(), filled };
});

const MEMBERS = membersOf({ ...CHANNELS, MAIN_ONLY });
const PUSHES = MEMBERS.filter(({ kind }) => kind === 'subscription');
const REQUESTS = MEMBERS.filter(({ kind }) => kind !== 'subscription');

test('every call and send has a handler', () => {
  const { handled } = registered();
  const unhandled = REQUESTS.filter(({ channel }) => !handled.includes(channel));
  expect(unhandled.map(({ channel }) => channel)).toEqual([]);
});

test('every push has a sender and a listener', () => {
  // Some channels carry a call as well, whose handler sends nothing.
  const senders = MAIN_SOURCE.replaceAll(/\b(?:handle|listen)(?:WithCaller)?\(\s*'[^']+'/g, '');
  const pages = sourceOf('ui').replaceAll(/\s+\./g, '.');
  const isSent = (channel: string) => senders.includes(`'${channel}'`);
  const isHeard = (channel: string) =>
    PUSHES.some((member) => member.channel === channel && new RegExp(`\\b${member.name}\\b`).test(pages));
  const gapOf = (channel: string) =>
    [!isSent(channel) && 'no sender', !isHeard(channel) && 'no listener'].filter(Boolean).join(', ');

  const oneEnded = PUSHES.filter(({ channel }) => gapOf(channel));
  expect(Object.fromEntries(oneEnded.map(({ channel }) => [channel, gapOf(channel)]))).toEqual(ONE_ENDED);
});

test('every slot is filled', async () => {
  const { filled } = registered();
  // Some modules load late, and the pages fill their own.
  const pages = sourceOf('ui');
  const declaring = ['main', 'shared', 'ui']
    .flatMap(filesOf)
    .filter((file) => /\bnew (?:Slot|Guard|OrderedSlots)\b/.test(codeOf(file)));
  await Promise.all(declaring.map((file) => import(file)));
  const names = declaredSlots.map(({ name }) => name);
  const isFilled = (name: string) => filled.includes(name) || pages.includes(`${name}.fill(`);

  expect(names.filter((name, at) => names.indexOf(name) !== at)).toEqual([]);
  expect(names.filter((name) => !isFilled(name))).toEqual([]);
});

test('every tool that is described, planned or recommended exists', () => {
  // A prompt's key is in lower case.
  const built = registered().tools.map(({ name }) => name.toLowerCase());
  const families = [...new Set(built.map((name) => name.split('.')[0]))].join('|');
  const toolName = String.raw`((?:${families})\.[a-z][a-zA-Z-]*)(?![\w(-])`;
  const prompts = shippedPrompts();
  const mentions: [where: string, text: string, pattern: string][] = [
    // A "v2" describes another tool of the same name, which a flag puts in its place.
    ['has a description', [...prompts.keys()].join('\n'), String.raw`^tool\.(?!line\.)(.+?)(?:\.v2)?@`],
    ['is named in a prompt', [...prompts.values()].join('\n'), String.raw`(?<![\w./-])${toolName}`],
    ['is called by the program', MAIN_SOURCE, String.raw`(?:\btool: |Tool\()'${toolName}'`],
    ['is recommended to the model', MAIN_SOURCE, String.raw`\b(?:[Uu]se|[Cc]all|[Tt]ry|with) ${toolName}`],
  ];

  for (const [where, text, pattern] of mentions) {
    const names = Array.from(text.matchAll(new RegExp(pattern, 'gm')), ([, name = '']) => name.toLowerCase());
    expect(names, where).not.toEqual([]);
    expect(
      names.filter((name) => !built.includes(name)),
      where,
    ).toEqual([]);
  }
});

test('a file that nothing reaches says so in its first line, and no other does', () => {
  const files = ['shared', 'platform', 'main', 'ui', '../server', '../extension'].flatMap(filesOf);
  const unreached = new Set(files.filter((file) => !file.endsWith('.d.ts')));
  function reach(file: string): void {
    if (!unreached.delete(file)) return;
    for (const [, target = ''] of codeOf(file).matchAll(/\b(?:from|import)\s*\(?\s*'(\.[^'?]+)/g))
      reach(path.resolve(path.dirname(file), target));
  }
  files.filter((file) => ENTRIES.some((entry) => entry.test(file.replaceAll(path.sep, '/')))).forEach(reach);
  const marked = files.filter((file) => fs.readFileSync(file, 'utf8').startsWith('// Nothing calls it yet'));
  expect(marked.toSorted()).toEqual([...unreached].toSorted());
});
