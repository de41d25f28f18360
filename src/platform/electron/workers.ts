// Workers as Electron's utility processes, which end with the program.
import { utilityProcess } from 'electron';
import { Emitter } from '../../shared/basics/emitter.ts';
import { upperFirst } from '../../shared/text/strings.ts';
import type { Workers } from '../workers.ts';
import { workerFile } from './built-files.ts';

export const electronWorkers: Workers = {
  spawn(name, options = {}) {
    const child = utilityProcess.fork(workerFile(name), options.args ?? [], {
      env: { ...process.env, ...options.env },
      serviceName: `Dorvane ${upperFirst(name)}`,
    });
    const messages = new Emitter<[unknown]>();
    const exits = new Emitter<[number | null]>();
    child.on('message', (message) => messages.emit(message));
    child.once('exit', (code) => exits.emit(code));
    // An "error" without a listener would throw in the main process. The exit follows it.
    child.on('error', (type, location) => console.error(`[worker] ${name}: ${type} at ${location}`));
    return {
      get pid() {
        return child.pid;
      },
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
