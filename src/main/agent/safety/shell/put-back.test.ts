import { join, resolve } from 'node:path';
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { backupFolder } from '../../../core/files/backup-folder.ts';
import { fileToPutBack } from './put-back.ts';

useFakeHost();

test('only a lone copy of an earlier version puts a file back', () => {
  const kept = join(backupFolder(), '2026-12-28', 'list.140233.txt');
  const putBack = (command: string) => fileToPutBack(command.replace('KEPT', kept), '/tmp');
  for (const command of [
    'cp "KEPT" "/tmp/a list.txt"',
    "Copy-Item -LiteralPath 'KEPT' -Destination '/tmp/a list.txt' -Force",
  ])
    expect(putBack(command)).toBe(resolve('/tmp/a list.txt'));
  for (const command of [
    'cp /etc/hosts list.txt',
    'cp KEPT/../../../settings.json list.txt',
    'cp KEPT list.txt; rm other.txt',
    'cp KEPT list.txt other.txt',
    'cp -t /tmp KEPT list.txt',
    'cp "--target-directory=/tmp" KEPT list.txt',
    'mv KEPT list.txt',
  ])
    expect(putBack(command)).toBeNull();
});
