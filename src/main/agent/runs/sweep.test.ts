// Clearing away the plain run detail of earlier versions.
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { writeFileAtomic } from '../../core/store/atomic-file.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { fileNamesIn } from '../../core/store/upkeep.ts';
import { sweepPlainDetail } from './sweep.ts';

useFakeHost();

const QUOTING = '[agent] not starting "write to my doctor about the results"';

it('removes or seals plain files, and scrubs the logs once', () => {
  const checkpoint = { id: 'one', task: 'errand', turns: [], updatedAt: Date.now() };
  const files = {
    'agent-logs/a.log': '',
    'agent-runs/one.plan.md': '',
    'agent-runs/one.plan.sealed': '',
    'agent-runs/one.json': JSON.stringify(checkpoint),
    'fileindex/a.json': '',
    'fileindex/b.sealed': '',
    'dorvane.log': `2026-01-01 10:00:00.000 WARN  ${QUOTING}\n${QUOTING}\n`,
  };
  for (const [name, text] of Object.entries(files)) writeFileAtomic(dataPath(name), text);

  sweepPlainDetail();
  expect(
    ['agent-logs', 'agent-runs', 'fileindex'].flatMap((folder) => fileNamesIn(dataPath(folder))),
  ).toEqual(['one.sealed', 'b.sealed']);
  const log = readFileSync(dataPath('dorvane.log'), 'utf8');
  expect(log).toMatch(/^2026-01-01 10:00:00.000 WARN {2}\[agent\] not starting .*\n.*\n$/);
  expect(log).not.toContain('doctor');

  writeFileSync(dataPath('dorvane.log'), QUOTING);
  sweepPlainDetail();
  expect(readFileSync(dataPath('dorvane.log'), 'utf8')).toBe(QUOTING);
});

it('tries again next time when a log cannot be read', () => {
  mkdirSync(dataPath('dorvane.log.1'), { recursive: true });
  sweepPlainDetail();
  expect(existsSync(dataPath('dorvane.log.scrubbed'))).toBe(false);
});
