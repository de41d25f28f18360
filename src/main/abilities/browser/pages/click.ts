// Clicks in a tab of the person's browser: with the real pointer, or through the helper where that is the person's.
import { asList, asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { backgroundWork } from '../../../agent/tools/sharing/background-work.ts';
import { logger } from '../../../core/log/logger.ts';
import { throughOwnChrome } from '../../../shell/panels/floating/mouse.ts';
import { isOnScreen } from '../../desktop/pointer/coordinates.ts';
import { clickAt } from '../../desktop/pointer/cursor.ts';
import { browserCommand } from '../bridge/commands.ts';
import { aimOnDesktop, locate, type NamedLocation, presentTab } from './locate.ts';
import { siteRefusal } from './refused-sites.ts';

const log = logger('browser');

const TAB_OPENS_MS = 250;

export type ElementTarget = { ref?: number; text?: string; role?: string; selector?: string; tabId?: number };

interface PageClick {
  ok: boolean;
  error?: string;
  method: 'native' | 'extension' | 'none';
  data?: unknown;
}

/** In background work the screen is the person's, and the real pointer would hit whatever they have in front. */
function mayUsePointer(hasMachine = true): boolean {
  return hasMachine && !backgroundWork().background;
}

/** Why a click in a tab would come to nothing: there is no such tab, or its site is refused. */
export async function clickRefusal(tabId: number | undefined): Promise<string | null> {
  const tab = await presentTab(tabId);
  return tab.ok ? siteRefusal(tab.url) : tab.error;
}

async function tabsBesides(known: readonly unknown[]): Promise<UnknownRecord[]> {
  const { result } = await browserCommand('tabs.list');
  return asList(result)
    .map(asRecord)
    .filter(({ tabId }) => !known.includes(tabId));
}

async function clickWithPointer(location: NamedLocation | undefined): Promise<PageClick> {
  const aim = location && aimOnDesktop(location);
  if (aim && aim.ok && isOnScreen(aim.point)) {
    const known = (await tabsBesides([])).map(({ tabId }) => tabId);
    const { ok, error, landed } = await throughOwnChrome([aim.point], () => clickAt(aim.point));
    if (ok) {
      await sleep(TAB_OPENS_MS);
      const [opened] = await tabsBesides(known);
      return { ok, method: 'native', data: { landed, elementName: location.name, opened } };
    }
    log.warn('the native click failed:', error);
  }
  const error = 'No available click method (native disabled, extension unavailable)';
  return { ok: false, error, method: 'none' };
}

/** `hasMachine` is false when the pointer is not this task's to use. */
export async function clickInTab(target: ElementTarget, hasMachine?: boolean): Promise<PageClick> {
  if (mayUsePointer(hasMachine)) {
    const { location } = await locate(target);
    if (!location?.isLink) return clickWithPointer(location);
  }
  const { ok, error, result } = await browserCommand('page.click', target);
  return { ok, error, method: 'extension', data: result };
}
