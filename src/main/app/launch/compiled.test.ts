import { execFileSync } from 'node:child_process';
import fs from 'node:fs';
import path from 'node:path';
import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { DAY_MS } from '../../../shared/basics/time.ts';

const host = useFakeHost();

/** In a process of its own, as this cannot be switched off again. */
function startAndKeep(userData: string): void {
  const script = `
    const { startFromCompiled, keepCompiled } = await import(${JSON.stringify(new URL('compiled.ts', import.meta.url))});
    startFromCompiled({ userData: ${JSON.stringify(userData)} });
    await import(${JSON.stringify(new URL('../../../shared/basics/records.ts', import.meta.url))});
    keepCompiled({ userData: ${JSON.stringify(userData)} });
    process.kill(process.pid, 'SIGKILL');`;
  expect(() => execFileSync(process.execPath, ['--input-type=module', '-e', script])).toThrow('SIGKILL');
}

it('keeps what a start compiled, also when the program is killed, until it is old', () => {
  const { userData } = host().app.paths;
  const folder = path.join(userData, 'compiled');
  const files = () => fs.readdirSync(folder, { recursive: true, encoding: 'utf8' }).toSorted();
  startAndKeep(userData);
  const kept = files();
  expect(kept.length).toBeGreaterThan(1);

  const old = path.join(folder, 'left-by-an-earlier-version');
  fs.writeFileSync(old, '');
  fs.utimesSync(old, 0, (Date.now() - 31 * DAY_MS) / 1000);
  startAndKeep(userData);
  expect(files()).toEqual(kept);
});
