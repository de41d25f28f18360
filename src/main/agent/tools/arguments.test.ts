import { expect, test } from 'vitest';
import { num, read } from './arguments.ts';
import { closest } from './closest.ts';
import { fail, failureCode, renderError } from './failure.ts';

const SCHEMA = {
  name: { kind: 'string', required: true, aliases: ['app'], describe: 'the name of an app' },
  count: { kind: 'number', fallback: 1, max: 10 },
  action: { kind: 'enum', values: ['play-pause', 'next'] },
  force: { kind: 'boolean' },
} as const;

test('arguments are read through their aliases, converted and clamped', () => {
  const args = { name: '  ', app: ' Word ', count: '12', action: 'Play_Pause', force: 'yes', extra: 1 };
  expect(read(args, SCHEMA, 'app.x')).toEqual({
    ok: true,
    value: { name: 'Word', count: 10, action: 'play-pause', force: false },
    aliased: [{ wanted: 'name', got: 'app' }],
  });
  expect([null, ' ', {}, '0'].map((value) => num(value, 60))).toEqual([60, 60, 60, 0]);
});

const NEEDS_NAME = 'app.x needs the name of an app and none was given. HINT:';

test.each([
  [undefined, `${NEEDS_NAME} Send {"name": …}.`],
  [{ nme: 'a' }, `${NEEDS_NAME} You sent "nme". This tool wants "name". Send {"name": …}.`],
  [{ what: 'a', how: 1 }, `${NEEDS_NAME} You sent: "what", "how". This tool wants "name".`],
  [{ name: 'a', count: 'twelve' }, 'app.x: "count" must be a number, not "twelve".'],
  [
    { name: 'a', action: 'nxet' },
    'app.x: "nxet" is not one of the things "action" can be. HINT: Did you mean "next"? Valid: play-pause, next.',
  ],
])('%j is answered with what to send instead', (args, text) => {
  const result = read(args, SCHEMA, 'app.x');
  expect(!result.ok && renderError(result.error)).toBe(`FAILED [BAD_ARGS]: ${text}`);
});

test('the nearest name must be near', () => {
  const names = ['page.state', 'page.read', 'page.reed'];
  expect(['pgae.read', 'page.rexd', 'xy', ''].map((name) => closest(name, names))).toEqual([
    'page.read',
    'page.read',
    null,
    null,
  ]);
});

test.each([
  [renderError(fail('STALE_REF', 'It timed out.', ''), 0), 'STALE_REF'],
  ['FAILED: it timed out, as Chrome is not connected', 'NOT_CONNECTED'],
  ['FAILED: no element on the page matches that', 'NO_TARGET'],
  ['FAILED: exited with 2.', 'EXIT'],
  ['FAILED: "Day" did not take that value as a date: write it as 2027-01-31', 'BAD_ARGS'],
  ['FAILED: [NOT_ON_THIS_SYSTEM] app.open cannot run here.', 'FAILED'],
])('the code of "%s"', (text, code) => {
  expect(failureCode(text)).toBe(code);
});
