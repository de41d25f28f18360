// Workers as Electron's utility processes, which end with the program.
import { Readable } from 'node:stream';
import { utilityProcess } from 'electron';
import { Emitter } from '../../shared/basics/emitter.ts';
import { upperFirst } from '../../shared/text/strings.ts';
import type { Workers } from '../workers.ts';
import { workerFile } from './built-files.ts';

export const electronWorkers: Workers = {
  spawn(name, options = {}) {
    const child = utilityProcess.fork(workerFile(name), options.args ?? [], {
      env: Object.fromEntries(
        Object.entries({ ...process.env, ...options.env }).filter(([, value]) => value !== undefined),
      ),
      serviceName: options.serviceName ?? `Dorvane ${upperFirst(name)}`,
      stdio: options.pipes ? ['ignore', 'pipe', 'pipe'] : 'inherit',
    });
    const messages = new Emitter<[unknown]>();
    const exits = new Emitter<[number | null]>();
    child.on('message', (message) => messages.emit(message));
    child.once('exit', (code) => exits.emit(code));
    // An "error" without a listener would throw in the main process. The exit follows it.
    child.on('error', (type, location) => console.error(`[worker] ${name}: ${type} at ${location}`));
    const { stdout, stderr } = child;
    return {
      get pid() {
        return child.pid;
      },
      output: stdout &&
        stderr && { stdout: new Readable().wrap(stdout), stderr: new Readable().wrap(stderr) },
      post: (message) => child.postMessage(message),
      onMessage: messages.on,
      onExit: exits.on,
      kill() {
        // A process that has not spawned yet cannot be killed.
        if (!child.kill()) child.once('spawn', () => child.kill());
      },
    };
  },
};
