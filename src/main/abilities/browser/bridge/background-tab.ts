// A tab of the program's own, behind the person's, for reading a page that nobody has to see.
import { asRecord, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { unlessAborted } from '../../../../shared/basics/time.ts';
import { type CommandResult, tabLeftBy } from '../../../../shared/browser/protocol.ts';
import { browserCommand } from './commands.ts';

const CLOSE_MS = 8000;

export interface BackgroundTab {
  ok: boolean;
  /** Missing when the helper did not tell it. */
  tabId?: number;
  error?: string;
}

/** Nobody waits for it, nor minds when it fails. */
export function closeBackgroundTab(tabId: number): void {
  void browserCommand('tabs.close', { tabId }, CLOSE_MS);
}

/** Why a tab did not open. One that shows nothing but the browser's own error is closed. */
export function failureToOpen({ error = '' }: CommandResult): string {
  const tabId = tabLeftBy(error);
  closeIfOpen(tabId);
  return error.replace(` (tab ${tabId})`, '');
}

function tabOf({ ok, result, error = '' }: CommandResult): number | undefined {
  const { tabId } = asRecord(result);
  if (!ok) return tabLeftBy(error);
  return isFiniteNumber(tabId) ? tabId : undefined;
}

/**
 * Whoever gets a tab closes it. One whose page could not be loaded is closed here, and so is one that opens only
 * after the signal has fired.
 */
export async function openBackgroundTab(
  url: string,
  { signal, timeoutMs, wait }: { signal?: AbortSignal; timeoutMs: number; wait: boolean },
): Promise<BackgroundTab> {
  const opening = browserCommand('tabs.open', { url, active: false, wait }, timeoutMs);
  const opened = signal ? await unlessAborted(opening, signal, null) : await opening;
  if (!opened) {
    void opening.then((late) => closeIfOpen(tabOf(late)));
    return { ok: false, error: 'cancelled' };
  }
  return opened.ok ? { ok: true, tabId: tabOf(opened) } : { ok: false, error: failureToOpen(opened) };
}

function closeIfOpen(tabId: number | undefined): void {
  if (tabId !== undefined) closeBackgroundTab(tabId);
}
