import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { createInterface } from 'node:readline';
import { setTimeout as pause } from 'node:timers/promises';
import { expect, onTestFinished, test } from 'vitest';

const CLOCK = `
  import { AwakeClock } from ${JSON.stringify(new URL('awake.ts', import.meta.url).href)};
  const clock = new AwakeClock(20);
  process.stdin.on('data', () => console.log(clock.now()));
  console.log('ready');`;

test.skipIf(process.platform === 'win32')(
  'leaves out the time for which the program stood still',
  async () => {
    const program = spawn(process.execPath, ['--input-type=module', '-e', CLOCK]);
    onTestFinished(() => void program.kill('SIGKILL'));
    const lines = createInterface(program.stdout);
    await once(lines, 'line');
    const read = async () => {
      program.stdin.write('\n');
      return Number(...((await once(lines, 'line')) as [string]));
    };
    const before = await read();
    program.kill('SIGSTOP');
    await pause(1500);
    program.kill('SIGCONT');
    const after = await read();
    expect(after - before).toBeLessThan(500);
    await expect.poll(read).toBeGreaterThan(after);
  },
);
