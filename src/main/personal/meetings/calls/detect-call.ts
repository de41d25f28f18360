// Which call the user is in, out of what one look has seen.
import type { BrowserId } from '../../../../shared/browser/browsers.ts';
import type { MeetPlatform } from '../../../../shared/meetings/view.ts';
import { escapeRegExp } from '../../../../shared/text/strings.ts';
import type { OpenWindow } from '../../../core/win32/in-use.ts';
import type { CallTab, Look } from './look.ts';
import { CALL_PROGRAMS, platformOfWindow } from './sites.ts';
import { tidyTitle } from './titles.ts';

export interface DetectedCall {
  platform: MeetPlatform;
  /** May be empty. */
  title: string;
  /** Null for a program's window. */
  tabId: number | null;
  /** The one with that tab. */
  browser: BrowserId | null;
  /** The handle of the meeting's window. */
  hwnd: number | null;
  /** Of a Google Meet call. */
  code: string | null;
  /** The user is in the Google Meet call, and not just on its page. */
  joined: boolean;
}

/** Notes are taken without a call, or before one was found. */
export function noCall(): DetectedCall {
  return {
    platform: 'unknown',
    title: '',
    tabId: null,
    browser: null,
    hwnd: null,
    code: null,
    joined: false,
  };
}

const WINDOW_TITLES: Record<MeetPlatform, string> = {
  google_meet: String.raw`google meet|\bmeet\b`,
  zoom: String.raw`zoom meeting|zoom workplace|\bzoom\b`,
  teams: String.raw`microsoft teams|\bteams\b`,
  unknown: 'meet|zoom|teams',
};

function windowOfTab(title: string, site: MeetPlatform, windows: readonly OpenWindow[]): number | null {
  const own = title.trim();
  const patterns = [...(own ? [escapeRegExp(own)] : []), WINDOW_TITLES[site]].map(
    (source) => new RegExp(source, 'i'),
  );
  for (const pattern of patterns) {
    const found = windows.find((window) => window.hwnd > 0 && pattern.test(window.title));
    if (found) return found.hwnd;
  }
  return null;
}

function fromTab(
  { platform, title: shown, tabId, code, state }: CallTab,
  { browser, windows }: Look,
): DetectedCall {
  const title = tidyTitle(shown, platform);
  const hwnd = windowOfTab(title, platform, windows);
  return { platform, title, tabId, browser, hwnd, code, joined: state === 'in-call' };
}

function fromWindow({ hwnd, title }: OpenWindow, platform: MeetPlatform): DetectedCall {
  return { ...noCall(), platform, title: tidyTitle(title, platform), hwnd: hwnd || null };
}

/**
 * A window is known by its title. One that is titled by the subject of its meeting is known by its program, which uses the
 * microphone: of that program's windows, the user has the call in front.
 */
function callOfProgram({ windows, tabs, microphone }: Look): DetectedCall | null {
  const programs = windows.filter(
    ({ title }) => !tabs?.some((tab) => tab.title && title.startsWith(tab.title)),
  );
  for (const window of programs) {
    const platform = platformOfWindow(window.title);
    if (platform) return fromWindow(window, platform);
  }
  for (const [platform, names] of CALL_PROGRAMS) {
    if (!names.some((name) => microphone?.has(name))) continue;
    const window = programs.find(({ process }) => names.includes(process.toLowerCase()));
    if (window) return fromWindow(window, platform);
  }
  return null;
}

/**
 * A call that the user has joined comes first, then a program's. Of other tabs, one with sound does. `passed` are the
 * addresses of tabs that stayed open after a call, as the page does that opened Zoom.
 */
export function callIn(seen: Look, passed?: ReadonlySet<string>): DetectedCall | null {
  const tabs = (seen.tabs ?? []).filter(({ state }) => state !== 'lobby' && state !== 'left');
  const joined = tabs.find(({ state }) => state === 'in-call');
  if (joined) return fromTab(joined, seen);
  const tab = tabs.find(({ audible }) => audible) ?? tabs.find(({ url }) => !passed?.has(url));
  return callOfProgram(seen) ?? (tab ? fromTab(tab, seen) : null);
}
