import { expect, expectTypeOf, it } from 'vitest';
import { asRecord } from '../basics/records.ts';
import { CHANNELS } from './contract.ts';
import { call, ifNullish } from './member.ts';
import { buildPageBridge } from './page-bridge.ts';

/** A bridge over a recording transport, whose members are reached by path whether they are typed yet or not. */
function openBridge() {
  const crossed: unknown[][] = [];
  const listeners = new Map<string, (payload: unknown[]) => void>();
  const bridge = buildPageBridge({
    call: async (channel, args) => void crossed.push([channel, ...args]),
    send: (channel, args) => void crossed.push([channel, ...args]),
    subscribe(channel, listener) {
      listeners.set(channel, listener);
      return () => void listeners.delete(channel);
    },
    pathForFile(file) {
      if (!('path' in file)) throw new TypeError('not a file');
      return String(file.path);
    },
  });
  function use(path: string, ...args: unknown[]): unknown {
    const member = path.split('.').reduce<unknown>((owner, name) => asRecord(owner)[name], bridge);
    if (typeof member !== 'function') throw new Error(`There is no ${path}.`);
    return Reflect.apply(member, undefined, args);
  }
  return { use, crossed, listeners };
}

it.each<[string, unknown[], unknown[]]>([
  ['clipboard.write', ['a', 'extra'], ['clipboard:write', 'a']],
  ['pill.moveTo', [1], ['pill:move', 1, undefined]],
  ['notes.add', ['a'], ['notes:add', 'a', 'typed']],
  ['notes.add', ['a', null], ['notes:add', 'a', null]],
  ['knowledge.search', ['a', null], ['knowledge:search', 'a', '']],
  ['knowledge.open', ['f'], ['knowledge:open', 'f', '', 'md']],
  [
    'knowledge.addDropped',
    ['f', [{ path: '/a' }, {}, { path: '' }]],
    ['knowledge:add-paths', 'f', ['/a'], ''],
  ],
  ['grow.get', [1], ['grow:get', true]],
  ['agent.start', ['a'], ['agent:start', 'a', null]],
  ['agent.start', ['a', 'all', { files: true }], ['agent:start', 'a', 'all', { files: true }]],
  ['learn.schedule', ['s', '09:00'], ['learn:schedule', { skillId: 's', time: '09:00' }]],
  ['credentials.list', [], ['credentials:list']],
  ['agent.logins.list', [], ['agent:logins']],
  ['agent.credentials.logins.list', [], ['agent:logins']],
  ['taskState.since', [3], ['taskstate:since', 3]],
])('%s(%j) crosses as %j', (path, given, expected) => {
  const { use, crossed } = openBridge();
  use(path, ...given);
  expect(crossed).toStrictEqual([expected]);
});

it.each<[string, unknown[], unknown[]]>([
  ['recording.onHandsFreeStop', ['silence'], []],
  ['song.onListen', ['id', 500], ['id', 500]],
  ['pill.onDragging', [], [false]],
  ['agent.onStopListening', [1], [false]],
  ['meet.onCaptureStart', [null], [0]],
  ['read.onError', [{ message: 'No.' }], ['No.']],
])('%s turns %j into %j', (path, payload, expected) => {
  const { use, listeners } = openBridge();
  const delivered: unknown[][] = [];
  use(path, (...values: unknown[]) => delivered.push(values));
  for (const listener of listeners.values()) listener(payload);
  expect(delivered).toStrictEqual([expected]);
});

it('answers pathForFile without the main process', () => {
  const { use, crossed } = openBridge();
  expect([use('agent.pathForFile', { path: '/a' }), use('agent.pathForFile', {})]).toEqual(['/a', '']);
  expect(crossed).toEqual([]);
});

it('gives every call and send a channel of its own', () => {
  const channelsOf = (entry: unknown): unknown[] => {
    const { kind, channel } = asRecord(entry);
    if (typeof kind !== 'string') return Object.values(asRecord(entry)).flatMap(channelsOf);
    return kind === 'call' || kind === 'send' ? [channel] : [];
  };
  const channels = channelsOf(CHANNELS);
  expect(channels.filter((channel, index) => channels.indexOf(channel) !== index)).toEqual([]);
});

it('makes a filled parameter optional for the page only', () => {
  const row = call('x:search', 'query', ifNullish('folder', '')).typed<[query: string, folder: string]>();
  type Types = NonNullable<typeof row.types>;
  expectTypeOf<Types['args']>().toEqualTypeOf<[string, string]>();
  expectTypeOf<[string]>().toExtend<Types['pageArgs']>();
  expectTypeOf<[string, null]>().toExtend<Types['pageArgs']>();
  expectTypeOf<[]>().not.toExtend<Types['pageArgs']>();
});
