import { expect, test } from 'vitest';
import { bothBounds, type RunBounds } from './run-bounds.ts';

const scopes = (folders: string[], browser: boolean): RunBounds => ({
  scopes: { scopes: { folders, apps: ['slack'], files: true, browser }, folderPaths: folders },
});

test.each<[string, RunBounds, RunBounds, RunBounds]>([
  ['the stricter level', { approval: 'every' }, { approval: 'money' }, { approval: 'every' }],
  ['what only one of them says', { askFirst: true }, { mode: 'ask' }, { askFirst: true, mode: 'ask' }],
  ['the agents’ common ground', scopes(['a', 'b'], true), scopes(['b', 'c'], false), scopes(['b'], false)],
  ['the recipients of both', { sendsTo: ['a', 'b'] }, { sendsTo: ['b'] }, { sendsTo: ['b'] }],
  ['nobody, where they share none', { sendsTo: ['a'] }, { sendsTo: ['b'] }, { mode: 'ask' }],
])('saved work that a limited run changes is held to %s', (_what, one, other, expected) => {
  expect(bothBounds(one, other)).toEqual(expected);
  expect(bothBounds(other, one)).toEqual(expected);
});
