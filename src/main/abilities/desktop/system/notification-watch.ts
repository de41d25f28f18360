// Watches the notifications that other apps show, through a PowerShell listener that prints one JSON line for each.
// Nothing here throws: every problem ends up in the state, as a sentence that a page can show.
import type { ChildProcess } from 'node:child_process';
import { existsSync } from 'node:fs';
import path from 'node:path';
import { createInterface } from 'node:readline';
import { platform } from '../../../../platform/current.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asRecord, asString, parseJson } from '../../../../shared/basics/records.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import { num } from '../../../agent/tools/arguments.ts';
import { logger } from '../../../core/log/logger.ts';
import { notHere } from '../../../core/machine/capabilities.ts';
import { killTree } from '../../../core/process/kill-tree.ts';
import { powershellFileArgs, windowsPowerShell } from '../../../core/process/powershell.ts';
import { startProgram } from '../../../core/process/run-program.ts';

const log = logger('notifications');

const MAX_RESTARTS = 3;
const RESTART_STEP_MS = 5000;
/** With these the listener says that starting it again would not help. */
const FINAL_EXIT_CODES: readonly (number | null)[] = [2, 3];
const STDERR_CHARS = 300;

const ACCESS_DENIED =
  'Windows has notification access turned off for apps (Settings → Privacy & security → Notifications).';

export interface ObservedToast {
  id: number;
  app: string;
  title: string;
  body: string;
  at: string;
}

export interface NotificationWatchState {
  /** The watch is wanted. */
  enabled: boolean;
  /** A listener is alive. */
  running: boolean;
  /** What the listener last said of its permission: "Allowed", "Denied" or another word. */
  access: string;
  error: string;
}

type ListenerLine =
  | { type: 'status'; access: string; error?: string }
  | { type: 'error'; message: string }
  | { type: 'toast'; toast: ObservedToast };

/** Set while the watch is wanted. */
let handler: ((toast: ObservedToast) => void) | undefined;
let listener: ChildProcess | undefined;
let restarts = 0;
let restartTimer: Timer | undefined;
let access = '';
let problem = '';

export function notificationWatchState(): NotificationWatchState {
  return { enabled: handler !== undefined, running: listener !== undefined, access, error: problem };
}

function parseListenerLine(text: string): ListenerLine | null {
  // Trimming also takes off a byte-order mark.
  const line = asRecord(parseJson(text.trim()));
  if (line.type === 'status') {
    return {
      type: 'status',
      access: asString(line.access) || 'Unspecified',
      error: asString(line.error) || undefined,
    };
  }
  if (line.type === 'error') return { type: 'error', message: asString(line.message) };
  const id = num(line.id, NaN);
  if (line.type !== 'toast' || Number.isNaN(id)) return null;
  const { app, title, body, at } = line;
  return {
    type: 'toast',
    toast: { id, app: asString(app), title: asString(title), body: asString(body), at: asString(at) },
  };
}

function noteAccess(status: string, error?: string): void {
  access = status;
  if (status === 'Allowed') {
    restarts = 0;
    return log.info('watching Windows notifications');
  }
  problem = status === 'Denied' ? ACCESS_DENIED : (error ?? `Windows answered ${status}.`);
  log.warn(`not watching: ${problem}`);
}

function takeLine(text: string): void {
  const line = parseListenerLine(text);
  if (line?.type === 'status') noteAccess(line.access, line.error);
  if (line?.type === 'error') problem = line.message;
  try {
    if (line?.type === 'toast') handler?.(line.toast);
  } catch (error) {
    log.warn('handling a toast threw:', error);
  }
}

function afterExit(code: number | null): void {
  listener = undefined;
  if (FINAL_EXIT_CODES.includes(code)) return;
  if (restarts < MAX_RESTARTS) restartTimer = setTimeout(startListener, RESTART_STEP_MS * ++restarts).unref();
  else problem = 'the notification watcher kept stopping, so it has been left off until Dorvane restarts';
}

function startListener(): void {
  clearTimeout(restartTimer);
  const script = path.join(platform().app.paths.root, 'resources', 'notify-listen.ps1');
  if (!existsSync(script)) {
    problem = `the watcher script is missing (${script})`;
    return log.error(problem);
  }
  try {
    const child = startProgram(windowsPowerShell(), powershellFileArgs(script, [String(process.pid)]));
    listener = child;
    problem = '';
    // What a listener that was stopped still says, its exit included, is no news of the one after it.
    const isCurrent = () => listener === child;
    createInterface({ input: child.stdout }).on('line', (line) => isCurrent() && takeLine(line));
    child.stderr.setEncoding('utf8').on('data', (text: string) => {
      if (text.trim()) log.error('watcher stderr:', text.trim().slice(0, STDERR_CHARS));
    });
    child.on('error', (error) => {
      if (!isCurrent()) return;
      listener = undefined;
      problem = error.message;
    });
    child.on('close', (code) => isCurrent() && afterExit(code));
  } catch (error) {
    problem = errorMessage(error);
  }
}

/** Until the watch is stopped, another call only replaces the handler: a listener that has given up stays off. */
export function startNotificationWatch(onToast: (toast: ObservedToast) => void): void {
  const isWanted = handler !== undefined;
  handler = onToast;
  if (isWanted) return;
  const missing = notHere('notification-listener');
  if (missing) problem = missing;
  else startListener();
}

export function stopNotificationWatch(): void {
  clearTimeout(restartTimer);
  void killTree(listener);
  handler = undefined;
  listener = undefined;
}
