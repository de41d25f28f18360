// The browser that runs now: started at the first call that needs it, one at a time.
import { Emitter } from '../../../../shared/basics/emitter.ts';
import type { BrowserMode } from '../../../../shared/browser/watch.ts';
import { type BackgroundServer, startServer } from './server.ts';

let current: BackgroundServer | null = null;
let launching: Promise<BackgroundServer> | null = null;
let relaunching: Promise<void> | null = null;
/** Also those that are still starting. */
const servers = new Set<BackgroundServer>();

const changed = new Emitter();

/** A launch, a page opened or closed, a change of driver, an end. */
export const onBackgroundChange = changed.on;
export const tellBackgroundChange = (): void => changed.emit();

/** Null while no browser runs. */
export function runningServer(): BackgroundServer | null {
  return current?.isRunning ? current : null;
}

export function backgroundMode(): BrowserMode | null {
  return runningServer()?.mode ?? null;
}

export async function launch(mode: BrowserMode): Promise<BackgroundServer> {
  const server = await startServer(mode, (started) => {
    servers.add(started);
    started.onEnd(() => {
      servers.delete(started);
      if (current !== started) return;
      current = null;
      changed.emit();
    });
  });
  // It may have been stopped while it was starting.
  if (!server.isRunning) throw new Error('the background browser closed');
  current = server;
  changed.emit();
  return server;
}

/** The running browser, or a new one that works off the screen. Rejects with the reason when there can be none. */
export async function ensureServer(): Promise<BackgroundServer> {
  // This also notices an end, at which the browser may be brought back from the user.
  runningServer();
  while (relaunching) await relaunching;
  const running = runningServer();
  if (running) return running;
  launching ??= launch('job').finally(() => (launching = null));
  return launching;
}

/** Whatever needs the browser meanwhile waits for the end of `work`, which ends one browser and starts the next. */
export function whileRelaunching<T>(work: () => Promise<T>): Promise<T> {
  const before = Promise.allSettled([relaunching, launching]);
  const result = before.then(work);
  const over = result.then(
    () => {},
    () => {},
  );
  relaunching = over;
  void over.then(() => {
    if (relaunching === over) relaunching = null;
    changed.emit();
  });
  return result;
}

export const isRelaunching = (): boolean => relaunching !== null;

export async function stopServers(): Promise<void> {
  const running = [...servers];
  current = null;
  await Promise.all(running.map((server) => server.close()));
  changed.emit();
}
