import { mkdirSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { dirname, join, resolve } from 'node:path';
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { isConnected } from '../connected-set.ts';
import { isRefusal } from '../services/refusal.ts';
import type { Outcome } from '../status/ask-server.ts';
import { appended, searchNotes, walkNotes } from './notes.ts';
import { folderPath, notePath, relativeName, staysInside } from './paths.ts';
import { forgetObsidianVault, obsidianVault, obsidianVaultName, pickObsidianVault } from './vault.ts';

const host = useFakeHost();

function makeVault(notes: Record<string, string>): string {
  const vault = join(host().app.paths.home, 'Notes');
  for (const [name, text] of Object.entries({ ...notes, '.obsidian/app.md': 'plan may' })) {
    mkdirSync(dirname(join(vault, name)), { recursive: true });
    writeFileSync(join(vault, name), text);
  }
  return vault;
}

const PLAIN = '"note" must be a plain path inside the vault';
const INSIDE = '"note" must be a path inside the vault, not ';

test.for([
  ['Projects/Plan', 'Projects/Plan.md'],
  ['Projects\\Plan.MD', 'Projects/Plan.MD'],
  ['../x', PLAIN],
  ['a/.hidden/b', PLAIN],
  ['C:\\x', `${INSIDE}"C:\\\\x"`],
  ['/etc/passwd', INSIDE],
  ['~/x', INSIDE],
  ['a?b', '"note" has characters a file name cannot have'],
  ['Release 1.5', 'only Markdown notes (.md)'],
  ['', '"note" is required'],
])('the note "%s" is %s', ([note, expected]) => {
  const path = notePath('/vault', note);
  expect(isRefusal(path) ? path.refused : relativeName('/vault', path)).toContain(expected);
});

test('on Windows a folder of a note never ends in a dot', () => {
  host().app.os = 'win32';
  expect(notePath('/vault', 'Acme Ltd./Offer')).toBe(resolve('/vault/Acme Ltd/Offer.md'));
});

test('a folder stays in the vault, and so does whatever a link leads to', () => {
  const vault = makeVault({ 'Projects/Plan.md': '' });
  expect([folderPath(vault, ' /Projects/ '), folderPath(vault, undefined)]).toEqual([
    join(vault, 'Projects'),
    vault,
  ]);
  expect(['../x', '.obsidian', 'a:b'].map((folder) => isRefusal(folderPath(vault, folder)))).toEqual([
    true,
    true,
    true,
  ]);

  const outside = join(host().app.paths.home, 'Private');
  mkdirSync(outside);
  symlinkSync(outside, join(vault, 'Out'));
  // It leads to a file that writing it would make.
  symlinkSync(join(outside, 'new.md'), join(vault, 'dangling.md'));
  const inside = (name: string) => staysInside(vault, join(vault, name));
  expect(['Projects/New/a.md', 'Out/a.md', 'dangling.md'].map(inside)).toEqual([true, false, false]);
});

test('a search finds notes by name first, then by their text', async () => {
  const vault = makeVault({
    'Plans/May.md': 'nothing',
    'b.MARKDOWN': 'First line\r\n  The Plan \r\nfor may',
    'only-plan.md': 'plan',
    'c.txt': 'plan may',
    'large.md': `plan may ${'x'.repeat(800_000)}`,
  });
  expect((await walkNotes(vault)).map((path) => relativeName(vault, path))).toEqual([
    'b.MARKDOWN',
    'large.md',
    'only-plan.md',
    'Plans/May.md',
  ]);
  expect(await searchNotes(vault, ' Plan  MAY ')).toEqual([
    { note: 'Plans/May.md', line: '' },
    { note: 'b.MARKDOWN', line: 'The Plan' },
  ]);
  expect(await searchNotes(vault, 'plan may', 1)).toHaveLength(1);
  expect(await searchNotes(vault, ' ')).toEqual([]);
});

test.for([
  ['a\r\nb', 'c\nd', 'a\r\nb\r\nc\r\nd'],
  ['', 'x', 'x'],
  ['a\n', 'x', 'a\nx'],
  ['a', 'x', 'a\nx'],
])('%j with %j at its end is %j', ([existing, addition, expected]) => {
  expect(appended(existing!, addition!)).toBe(expected);
});

test('the chosen vault is remembered until it is forgotten or gone', async () => {
  const vault = makeVault({});
  const told = ({ message = '' }: Outcome) => fillPlaceholders(message);
  expect(told(await pickObsidianVault())).toBe('No folder was chosen.');
  host().dialogs.open = async () => [vault];
  expect(told(await pickObsidianVault())).toBe('Obsidian vault "Notes" is connected.');
  expect([obsidianVault(), obsidianVaultName(), isConnected('obsidian')]).toEqual([vault, 'Notes', true]);
  expect(told(forgetObsidianVault())).toBe('Obsidian is disconnected. Your notes are untouched.');
  expect(told(forgetObsidianVault())).toBe('Obsidian was not connected.');

  await pickObsidianVault();
  rmSync(vault, { recursive: true });
  expect([obsidianVault(), isConnected('obsidian')]).toEqual([null, false]);
  // It is there, but cannot be looked at.
  symlinkSync(vault, vault);
  expect(obsidianVault()).toBeNull();
});
