import { spawnSync } from 'node:child_process';
import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { parseActivation } from './activation.ts';
import { showReminderToast } from './toast.ts';

const host = useFakeHost({ os: 'win32' });

const ID = '0f8fad5b-d9cb-469f-a165-70867728950e';

/** The values that a real parser finds at a path. */
function find(xml: string, path: string): string {
  const { status, stdout, stderr } = spawnSync('xmllint', ['--xpath', path, '-'], {
    input: xml,
    encoding: 'utf8',
  });
  if (status !== 0) throw new Error(stderr);
  return stdout.trim();
}

function toastOf(text: string, noteId?: string, sound = true): string {
  expect(showReminderToast({ id: ID, text, noteId, sound })).toBe('toast');
  return host().notifications.shown.at(-1)?.toastXml ?? '';
}

it('is a sound document whatever the reminder says', () => {
  const hostile = '</text><action content="x"/>\u0000\u0008 & "quotes" \'too\' ]]> &amp; \uD800\uFFFF <!-- ';
  const xml = toastOf(hostile, 'note', false);
  expect(find(xml, 'count(//action)')).toBe('3');
  expect(find(xml, 'string(//text[2])')).toBe(
    `</text><action content="x"/> & "quotes" 'too' ]]> &amp; \uFFFD <!--`,
  );
  expect(find(xml, 'string(//audio/@silent)')).toBe('true');
  expect(find(toastOf('a '.repeat(300)), 'string-length(//text[2])')).toBe('240');
});

it('has buttons that lead back to the reminder', () => {
  const xml = toastOf('Stretch');
  expect(find(xml, 'count(//action)')).toBe('2');
  expect(find(xml, 'string(//action[2]/@content)')).toBe('Snooze 10 min');
  expect(parseActivation(find(xml, 'string(//action[2]/@arguments)'))).toEqual({ id: ID, action: 'snooze' });
  expect(parseActivation(find(xml, 'string(/toast/@launch)'))).toEqual({ id: ID, action: 'open' });
});

it('becomes a plain notice when Windows refuses it, and that opens the notes', () => {
  toastOf('Stretch');
  host().notifications.shown.at(-1)?.onFailed?.('bad XML');
  const plain = host().notifications.shown.at(-1);
  expect(plain).toMatchObject({ title: 'Reminder', body: 'Stretch', silent: false });
  expect(plain).not.toHaveProperty('toastXml');
  plain?.onClick?.();
  expect(host().windows.named('main-window')?.page).toEqual({ route: '/notes' });
});

it.each([
  [` DORVANE://reminder/${ID}/SNOOZE/ `, { id: ID, action: 'snooze' }],
  [`dorvane://reminder/${ID}/delete`, null],
  [`dorvane://reminder/${ID}`, null],
  [`dorvane://reminder/${ID}/done?now`, null],
  ['dorvane://reminder/a%2Fb/done', null],
  ['dorvane://reminder/%/done', null],
  [`dorvane://reminder/${'a'.repeat(201)}/done`, null],
])('reads %s as %j', (address, activation) => expect(parseActivation(address)).toEqual(activation));
