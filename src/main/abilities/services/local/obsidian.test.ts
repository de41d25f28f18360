// The vault's notes are files, which are checked on the disk.
import { mkdirSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { toolContext } from '../../../../../test/support/agent/tools.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { obsidianTool } from './obsidian.ts';

const host = useFakeHost();
const call = (args: UnknownRecord) => obsidianTool.run(args, toolContext());

function makeVault(): string {
  const vault = join(host().app.paths.home, 'Notes');
  mkdirSync(join(vault, 'Projects'), { recursive: true });
  writeFileSync(join(host().app.paths.userData, 'obsidian.json'), JSON.stringify({ vault }));
  return vault;
}

test('notes are made, added to and found', async () => {
  const vault = makeVault();
  const made = await call({ action: 'create', note: 'New/Plan', text: 'Buy tea' });
  expect(made).toMatchObject({ ok: true, readBack: { detail: 'New/Plan.md', proves: null } });
  expect((await call({ action: 'create', note: 'New/Plan', text: 'x' })).text).toContain('already exists');

  // Neither its line ends nor a byte that is no UTF-8 may change.
  const old = Buffer.from([...Buffer.from('Caf'), 0xe9, ...Buffer.from('\r\nlast')]);
  writeFileSync(join(vault, 'Old.md'), old);
  expect(await call({ action: 'append', note: 'Old', text: 'one\ntwo' })).toHaveProperty('readBack');
  expect(readFileSync(join(vault, 'Old.md'))).toEqual(Buffer.concat([old, Buffer.from('\r\none\r\ntwo')]));

  expect((await call({ action: 'search', query: 'tea' })).text).toBe(
    '1 note(s) match "tea":\n- New/Plan.md\n  Buy tea',
  );
  expect((await call({ action: 'list' })).text).toBe('2 note(s):\n- New/Plan.md\n- Old.md');
  expect((await call({ action: 'read', note: 'New/Plan' })).text).toBe('New/Plan.md\n\nBuy tea');
});

test('nothing leads out of the vault', async () => {
  const vault = makeVault();
  const outside = join(host().app.paths.home, 'Private');
  mkdirSync(outside);
  writeFileSync(join(outside, 'Diary.md'), 'secret');
  symlinkSync(outside, join(vault, 'Linked'));
  for (const args of [
    { action: 'list', folder: 'Linked' },
    { action: 'read', note: 'Linked/Diary' },
    { action: 'create', note: 'Linked/New', text: 'x' },
    { action: 'append', note: 'Linked/Diary', text: 'x' },
    { action: 'read', note: '../Private/Diary' },
  ])
    expect(await call(args), args.action).toMatchObject({ ok: false, error: { code: 'BAD_ARGS' } });
  expect(readFileSync(join(outside, 'Diary.md'), 'utf8')).toBe('secret');
});
