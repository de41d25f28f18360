// A worker as a plain Node child process.
import { fork } from 'node:child_process';
import { pathToFileURL } from 'node:url';
import { Emitter } from '../../shared/basics/emitter.ts';
import type { WorkerOptions, WorkerProcess } from '../workers.ts';

/** `preload` is a module that runs before the worker's own. */
export function forkWorker(file: string, options: WorkerOptions = {}, preload?: string): WorkerProcess {
  const print = options.pipes ? 'pipe' : 'inherit';
  const child = fork(file, options.args ?? [], {
    env: { ...process.env, ...options.env },
    execArgv: preload ? ['--import', pathToFileURL(preload).href] : [],
    serialization: 'advanced',
    stdio: ['ignore', print, print, 'ipc'],
  });
  const messages = new Emitter<[unknown]>();
  const exits = new Emitter<[number | null]>();
  child.on('message', (message) => messages.emit(message));
  child.once('exit', (code) => exits.emit(code));
  // A send to a dying child fails here too, and its exit follows. Only a failed start has no exit.
  child.on('error', () => child.pid === undefined && exits.emit(null));
  const { stdout, stderr } = child;
  return {
    pid: child.pid,
    output: stdout && stderr && { stdout, stderr },
    post: (message) => {
      if (child.connected) child.send(message ?? {});
    },
    onMessage: messages.on,
    onExit: exits.on,
    kill: () => void child.kill('SIGKILL'),
  };
}
