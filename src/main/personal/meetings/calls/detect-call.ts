// Looks for a call that the user is in: first in the browser's tabs, then among the windows of other programs.
import { platform } from '../../../../platform/current.ts';
import type { CaptureSource } from '../../../../platform/screen.ts';
import { asList, asRecord, asString, isFiniteNumber } from '../../../../shared/basics/records.ts';
import type { MeetPlatform } from '../../../../shared/meetings/view.ts';
import { escapeRegExp } from '../../../../shared/text/strings.ts';
import { browserCommand } from '../../../abilities/browser/bridge/commands.ts';
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { logger } from '../../../core/log/logger.ts';
import { joinVerdict, readMeetState } from './helper-page.ts';
import { meetCodeOf } from '../../../../shared/meetings/meet-code.ts';
import { platformOfPage, platformOfWindow } from './sites.ts';
import { tidyTitle } from './titles.ts';

const log = logger('meet');

const TABS_TIMEOUT_MS = 5000;
const MAX_CANDIDATES = 4;

export interface DetectedCall {
  platform: MeetPlatform;
  /** May be empty. */
  title: string;
  /** Null for a program's window. */
  tabId: number | null;
  /** The tab plays sound. */
  audible: boolean;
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
    audible: false,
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

function windowMatcher({ title, platform: site }: DetectedCall): RegExp {
  const own = title.trim();
  return new RegExp(own ? `${escapeRegExp(own)}|${WINDOW_TITLES[site]}` : WINDOW_TITLES[site], 'i');
}

/** 0 for what is no window. */
export function handleFromSourceId(sourceId: string): number {
  return Number(/^window:(\d+):/.exec(sourceId)?.[1] ?? 0);
}

function listWindows(): Promise<CaptureSource[]> {
  return platform().screen.captureSources(['window']);
}

async function findMeetingWindow(title: RegExp): Promise<number | null> {
  try {
    const meeting = (await listWindows()).find(
      ({ id, name }) => title.test(name) && handleFromSourceId(id) > 0,
    );
    return meeting ? handleFromSourceId(meeting.id) : null;
  } catch (error) {
    log.warn('could not find the meeting window:', error);
    return null;
  }
}

function callInTab(value: unknown): DetectedCall | null {
  const { url, title, tabId, audible } = asRecord(value);
  const site = platformOfPage(asString(url));
  if (!site) return null;
  return {
    platform: site,
    title: tidyTitle(asString(title), site),
    tabId: isFiniteNumber(tabId) ? tabId : null,
    audible: audible === true,
    hwnd: null,
    code: site === 'google_meet' ? meetCodeOf(asString(url)) : null,
    joined: false,
  };
}

/** Null when the user is not in that call. */
async function withPageState(call: DetectedCall): Promise<DetectedCall | null> {
  if (call.platform !== 'google_meet' || call.tabId === null) return call;
  const state = await readMeetState(call.tabId);
  const verdict = joinVerdict(state);
  if (verdict === 'drop') return null;
  return { ...call, joined: verdict === 'joined', code: state.code ?? call.code };
}

async function fromBrowser(): Promise<DetectedCall | null> {
  if (!isBrowserConnected()) return null;
  const { ok, result } = await browserCommand('tabs.list', {}, TABS_TIMEOUT_MS);
  if (!ok) return null;
  const candidates = asList(result)
    .map(callInTab)
    .filter((call) => call !== null)
    .slice(0, MAX_CANDIDATES);
  const calls = (await Promise.all(candidates.map(withPageState))).filter((call) => call !== null);
  const call = calls.find(({ joined }) => joined) ?? calls.find(({ audible }) => audible) ?? calls[0];
  return call ? { ...call, hwnd: await findMeetingWindow(windowMatcher(call)) } : null;
}

async function fromWindows(): Promise<DetectedCall | null> {
  try {
    for (const { id, name } of await listWindows()) {
      const site = platformOfWindow(name);
      if (site)
        return {
          ...noCall(),
          platform: site,
          title: tidyTitle(name, site),
          hwnd: handleFromSourceId(id) || null,
        };
    }
  } catch (error) {
    log.warn('could not list windows:', error);
  }
  return null;
}

export async function detectCall(): Promise<DetectedCall | null> {
  return (await fromBrowser()) ?? fromWindows();
}
