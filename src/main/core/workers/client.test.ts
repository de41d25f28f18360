import path from 'node:path';
import { expect, it } from 'vitest';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { WorkerClient } from './client.ts';
import type { EchoApi } from './fixtures/echo.ts';

const host = useFakeHost();
const samples = Float32Array.of(0.5, -1);

function echoWorker(): WorkerClient<EchoApi> {
  host().workers.files.echo = path.join(import.meta.dirname, 'fixtures/echo.ts');
  return new WorkerClient('echo');
}

it('goes on answering after a failed and a timed-out request', async () => {
  const worker = echoWorker();
  await expect(worker.request('fail', 'no model')).rejects.toMatchObject({
    reason: 'failed',
    message: 'no model',
  });
  await expect(worker.request('hang', undefined, 10)).rejects.toMatchObject({ reason: 'timeout' });
  expect(await worker.request('echo', samples)).toEqual(samples);
});

it('fails what is pending when the worker dies, and starts another for the next request', async () => {
  const worker = echoWorker();
  const pending = worker.request('hang', undefined);
  process.kill(worker.pid!, 'SIGKILL');
  await expect(pending).rejects.toMatchObject({ reason: 'exited' });
  expect(await worker.request('echo', samples)).toEqual(samples);
});

it('logs in the main process, which writes the log file', async () => {
  const lines = consoleLines();
  await echoWorker().request('log', '[server] no answer');
  expect(lines).toEqual(['[server] no answer {"tries":2}']);
});
