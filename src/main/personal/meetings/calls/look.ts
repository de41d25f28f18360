// One look at what tells of calls: the browser's tabs, the windows of all programs, and who uses the microphone. What
// could not be asked is null, which never means that there is none.
import { platform } from '../../../../platform/current.ts';
import type { BrowserId } from '../../../../shared/browser/browsers.ts';
import type { OpenTab } from '../../../../shared/browser/tabs.ts';
import { meetCodeOf } from '../../../../shared/meetings/meet-code.ts';
import type { MeetPlatform } from '../../../../shared/meetings/view.ts';
import { connectedExtension, isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { openTabs } from '../../../abilities/browser/bridge/open-tabs.ts';
import { logger } from '../../../core/log/logger.ts';
import { microphoneUsers, type OpenWindow, openWindows } from '../../../core/win32/in-use.ts';
import { type MeetPageState, readMeetState } from './helper-page.ts';
import { platformOfPage } from './sites.ts';

const log = logger('meet');

const MAX_TABS = 4;

/** A tab on the page of a call. */
export interface CallTab {
  platform: MeetPlatform;
  tabId: number;
  url: string;
  title: string;
  /** It plays sound. */
  audible: boolean;
  /** Of a Google Meet call. */
  code: string | null;
  /** Whether the user is in the call. Only Google Meet says. */
  state: MeetPageState['state'];
}

export interface Look {
  /** Whose tabs these are. */
  browser: BrowserId | null;
  tabs: CallTab[] | null;
  /** Front to back. */
  windows: OpenWindow[];
  /** A window that is not among them is closed, and not just minimised. */
  seesAllWindows: boolean;
  /** The programs that use the microphone, in lower case. */
  microphone: ReadonlySet<string> | null;
}

function callTab({ url, title, tabId, audible }: OpenTab): CallTab | null {
  const site = platformOfPage(url);
  if (!site) return null;
  const code = site === 'google_meet' ? meetCodeOf(url) : null;
  return { platform: site, tabId, url, title, audible, code, state: 'unknown' };
}

async function withPageState(tab: CallTab): Promise<CallTab> {
  if (tab.platform !== 'google_meet') return tab;
  const { state, code } = await readMeetState(tab.tabId);
  return { ...tab, state, code: code ?? tab.code };
}

/** The tab of the call that is held is among them, however many others are open. */
async function seeTabs(heldTab: number | null): Promise<CallTab[] | null> {
  if (!isBrowserConnected()) return null;
  const open = await openTabs();
  if (!open) return null;
  const tabs = open.map(callTab).filter((tab) => tab !== null);
  const isHeld = ({ tabId }: CallTab) => tabId === heldTab;
  const heldFirst = tabs.toSorted((one, other) => Number(isHeld(other)) - Number(isHeld(one)));
  return Promise.all(heldFirst.slice(0, MAX_TABS).map(withPageState));
}

/** 0 for what is no window. */
export function handleFromSourceId(sourceId: string): number {
  return Number(/^window:(\d+):/.exec(sourceId)?.[1] ?? 0);
}

async function seeWindows(): Promise<Pick<Look, 'windows' | 'seesAllWindows'>> {
  const all = await openWindows();
  if (all) return { windows: all, seesAllWindows: true };
  const { screen } = platform();
  try {
    const sources = await screen.captureSources(['window']);
    const windows = sources.map(({ id, name }) => ({
      hwnd: handleFromSourceId(id),
      title: name,
      process: '',
    }));
    return { windows, seesAllWindows: screen.listsMinimised };
  } catch (error) {
    log.warn('could not list windows:', error);
    return { windows: [], seesAllWindows: false };
  }
}

export async function lookForCalls(heldTab: number | null = null): Promise<Look> {
  const [tabs, windows, users] = await Promise.all([seeTabs(heldTab), seeWindows(), microphoneUsers()]);
  return {
    browser: connectedExtension()?.browser ?? null,
    tabs,
    ...windows,
    microphone: users && new Set(users.map((program) => program.toLowerCase())),
  };
}
