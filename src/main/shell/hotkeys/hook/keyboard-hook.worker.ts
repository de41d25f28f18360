// The global hook in a process of its own.
import type { EventEmitter } from 'node:events';
import { serveWorker } from '../../../core/workers/serve.ts';
import type { HookNotice, HookWorker } from './hook-process.ts';
import { hookLibrary } from './library.ts';

const EVENTS = ['keydown', 'keyup', 'mousedown', 'mouseup', 'mousemove', 'wheel'];

const report = serveWorker<HookWorker, HookNotice>({
  start() {
    const { uIOhook } = hookLibrary();
    const events: EventEmitter = uIOhook.removeAllListeners();
    for (const name of EVENTS) events.on(name, (event: unknown) => report([name, event]));
    uIOhook.start();
  },
  stop: () => hookLibrary().uIOhook.stop(),
});
