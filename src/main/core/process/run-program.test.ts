import { once } from 'node:events';
import { createInterface } from 'node:readline';
import { describe, expect, onTestFinished, test } from 'vitest';
import { processAlive } from '../../../../test/support/processes/process-alive.ts';
import { killPid, killTree } from './kill-tree.ts';
import { runProgram, startDetached, startProgram } from './run-program.ts';

const timeoutMs = 50_000;
const node = (script: string, options = {}, args: string[] = []) =>
  runProgram(process.execPath, ['-e', script, ...args], { timeoutMs, ...options });

test('arguments and input arrive as they are, and the exit code comes back', async () => {
  const script = 'console.error(process.argv[1]); process.stdin.pipe(process.stdout); process.exitCode = 3';
  expect(await node(script, { input: 'مرحبا' }, ['a b; $(x) "c"'])).toMatchObject({
    ok: false,
    ended: 'exited',
    code: 3,
    stdout: 'مرحبا',
    stderr: 'a b; $(x) "c"\n',
  });
});

test('an accent of an old code page is read at the end of a line, and at the end of all', async () => {
  const { stdout } = await node(`process.stdout.write(Buffer.from('café\\nnaïve café', 'latin1'))`);
  expect(stdout).toBe('café\nnaïve café');
});

test('output is bounded, and the program is not held up by it', async () => {
  const result = await node('process.stdout.write("x".repeat(5e6))', { maxChars: 1000 });
  expect([result.ok, result.stdout.length]).toEqual([true, 1000]);
});

test('what cannot start, runs too long or is cancelled is a result, not an exception', async () => {
  expect(await runProgram('no-such-program', [], { timeoutMs })).toMatchObject({ ended: 'not-started' });
  expect(await runProgram('bad\0name', [], { timeoutMs })).toMatchObject({ ended: 'not-started' });
  expect(await node('setInterval(() => {}, 1000)', { timeoutMs: 50 })).toMatchObject({ ended: 'timeout' });
  expect(await node('', { signal: AbortSignal.abort() })).toMatchObject({ ended: 'cancelled' });
  await expect(startDetached('no-such-program', [])).rejects.toThrow('ENOENT');
});

test('what a shell of ours has started ends with us', async () => {
  const line = `"${process.execPath}" -e "console.log(process.pid); setInterval(() => {}, 1000)"`;
  const result = await node(`
    const { startProgram } = await import(${JSON.stringify(new URL('run-program.ts', import.meta.url).href)});
    const child = startProgram(${JSON.stringify(line)}, [], { shell: true });
    child.stdout.on('data', (pid) => process.stdout.write(pid, () => process.exit()));`);
  expect(result).toMatchObject({ ok: true, stdout: expect.stringMatching(/^\d+/) });
  await expect.poll(() => processAlive(Number(result.stdout))).toBe(false);
});

describe.runIf(process.platform === 'linux')('process trees', () => {
  test('killTree reaches grandchildren, orphans and those that left the group', async () => {
    const report = "sh -c 'echo $$; exec sleep 300'";
    const child = startProgram('bash', [
      '-c',
      `(${report} &); setsid ${report} & (set -m; ${report} &); wait`,
    ]);
    const pids: number[] = [];
    createInterface(child.stdout).on('line', (line) => pids.push(Number(line)));
    await expect.poll(() => pids.length).toBe(3);

    await Promise.all([once(child, 'exit'), killTree(child)]);
    await expect.poll(() => pids.filter(processAlive)).toEqual([]);
  });

  test('a program that leaves something running is over when it exits', async () => {
    const result = await runProgram('sh', ['-c', 'sleep 300 & echo $!'], { timeoutMs });
    const left = Number(result.stdout);
    onTestFinished(() => void killPid(left));
    expect([result.ok, processAlive(left)]).toEqual([true, true]);
  });
});
