// Shows the reader's page, and waits until it can play.
import { SECOND_MS, within } from '../../../../shared/basics/time.ts';
import type { AppWindow } from '../../../../platform/windows.ts';
import { logger } from '../../../core/log/logger.ts';
import { mainWindow, openDorvanePage } from '../../../core/windows/main-window.ts';

export const READER_ROUTE = '/reader';

const READY_TIMEOUT_MS = 6 * SECOND_MS;
const PAGE_ANSWER_MS = SECOND_MS;

let waiting: PromiseWithResolvers<true> | undefined;

/** The page has asked for the reader's state, as it does when it is new. False when nobody waited for it. */
export function noteReaderReady(): boolean {
  waiting?.resolve(true);
  const wasAwaited = waiting !== undefined;
  waiting = undefined;
  return wasAwaited;
}

async function showsReader(window: AppWindow): Promise<boolean> {
  const hash = window.evaluate('location.hash').catch(() => '');
  return (await within(PAGE_ANSWER_MS, hash, '')) === `#${READER_ROUTE}`;
}

export async function whenReaderReady(): Promise<void> {
  const window = mainWindow();
  if (window && (await showsReader(window))) return window.bringForward();
  waiting ??= Promise.withResolvers();
  const { promise } = waiting;
  openDorvanePage(READER_ROUTE);
  if (await within(READY_TIMEOUT_MS, promise, false)) return;
  waiting = undefined;
  logger('read').warn('the reader page did not report in; starting anyway');
}
