// Waits until a program that was just opened is really in front, so that keys do not land in the one before it.
import { sleep as systemSleep } from '../../../shared/basics/time.ts';
import type { ForegroundWindow } from '../../../shared/focus/focus-context.ts';
import { isBrowser } from '../../../shared/focus/programs.ts';
import { plainWords } from '../../../shared/text/letters.ts';

export const WINDOW_READY_TIMEOUT_MS = 8000;
const WINDOW_POLL_MS = 120;
const WINDOW_STABLE_POLLS = 2;
/** Without the helper there is nothing to go by but time. */
const BLIND_SETTLE_MS = 900;
const NO_ANSWER_POLLS = 4;
/** A shorter process name turns up inside too many other names. */
const SHORTEST_CONTAINED_NAME = 4;
const ADDRESS = /^[a-z][a-z\d+.-]*:\/\//i;

type FrontWindow = Pick<ForegroundWindow, 'hwnd' | 'pid' | 'process' | 'title'>;

export interface WindowWatch {
  foreground: () => Promise<FrontWindow | null>;
  /** The program's own windows never count. */
  ownPid: number;
  now?: () => number;
  sleep?: (ms: number) => Promise<void>;
}

export interface WindowWait {
  timeoutMs?: number;
  /** The window that was in front before the launch. */
  baselineHwnd?: number;
  aliases?: readonly string[];
}

export interface WindowReadiness {
  ready: boolean;
  ms: number;
  how: 'match' | 'new-window' | 'no-helper' | 'timeout';
  window: FrontWindow | null;
}

function flat(name: string): string {
  return plainWords(name.replace(/\.exe$/i, ''));
}

export function windowMatches(
  target: string,
  window: FrontWindow | null,
  aliases: readonly string[] = [],
): boolean {
  if (!window?.hwnd) return false;
  if (ADDRESS.test(target.trim())) return isBrowser(window.process);
  const program = flat(window.process).replaceAll(' ', '');
  const title = ` ${flat(window.title)} `;
  const matches = (name: string) => {
    const wanted = name.replaceAll(' ', '');
    const isPartOfName = program.length >= SHORTEST_CONTAINED_NAME && wanted.includes(program);
    return program.includes(wanted) || isPartOfName || title.includes(` ${name} `);
  };
  return [target, ...aliases].map(flat).filter(Boolean).some(matches);
}

export async function waitForWindow(
  target: string,
  { foreground, ownPid, now = Date.now, sleep = systemSleep }: WindowWatch,
  { timeoutMs = WINDOW_READY_TIMEOUT_MS, baselineHwnd, aliases }: WindowWait = {},
): Promise<WindowReadiness> {
  const startedAt = now();
  let lastRead: FrontWindow | null = null;
  let stablePolls = 0;
  const result = (how: WindowReadiness['how']) => ({
    ready: how !== 'timeout',
    ms: now() - startedAt,
    how,
    window: lastRead,
  });

  for (let poll = 1; ; poll++) {
    const window = await foreground().catch(() => null);
    const waited = now() - startedAt;
    if (window?.hwnd) {
      stablePolls = window.hwnd === lastRead?.hwnd ? stablePolls + 1 : 1;
      lastRead = window;
      const hasSettled = window.pid !== ownPid && stablePolls >= WINDOW_STABLE_POLLS;
      if (hasSettled && windowMatches(target, window, aliases)) return result('match');
      const isNew = Boolean(baselineHwnd) && window.hwnd !== baselineHwnd;
      if (hasSettled && isNew && stablePolls > WINDOW_STABLE_POLLS && waited >= timeoutMs / 2)
        return result('new-window');
    } else if (!lastRead && poll === NO_ANSWER_POLLS) {
      if (waited < BLIND_SETTLE_MS) await sleep(BLIND_SETTLE_MS - waited);
      return result('no-helper');
    } else {
      stablePolls = 0;
    }
    if (waited >= timeoutMs) return result('timeout');
    await sleep(WINDOW_POLL_MS);
  }
}
