import { join } from 'node:path';
import { expect, test } from 'vitest';
import { inHome, putFile } from '../../../../test/support/agent/files.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { usePowershell } from '../../../../test/support/powershell/use-powershell.ts';
import { backupFolder } from '../../core/files/backup-folder.ts';
import { changesOf, onlyUndoable, readCommand } from './shell/command.ts';

useFakeHost();
usePowershell();

test('only an earlier version of the same file puts it back', () => {
  const kept = join(backupFolder(), '2026-12-28', 'a list.140233.txt');
  for (const path of [kept, 'Documents/a list.txt', 'Documents/other.txt', '.config/a list.txt'])
    putFile(path);
  const putBack = (command: string) => {
    const line = {
      command: command.replaceAll('KEPT', `"${kept}"`),
      powershell: command.startsWith('Copy-Item'),
    };
    const acts = readCommand(line, inHome('Documents'));
    return onlyUndoable(acts) ? changesOf(acts).map(({ path }) => path) : null;
  };
  const file = inHome('Documents/a list.txt');
  for (const command of [
    'cp KEPT "a list.txt"',
    `cp KEPT ~/Documents/"a list.txt" && cmp KEPT "a list.txt" && echo identical`,
    `Copy-Item -LiteralPath KEPT -Destination '~/Documents/a list.txt' -Force`,
  ])
    expect(putBack(command)).toEqual([file]);
  for (const command of [
    'cp other.txt "a list.txt"',
    'cp KEPT other.txt',
    'cp KEPT "a list.txt"; rm other.txt',
    'cp -t ~ KEPT "a list.txt"',
    'cp KEPT "../.config/a list.txt"',
    'mv KEPT "a list.txt"',
  ])
    expect(putBack(command)).toBeNull();
});
