// The browser helper, as the tools for web videos use it.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asNumber, asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { unlessAborted } from '../../../../shared/basics/time.ts';
import { tabLeftBy } from '../../../../shared/browser/protocol.ts';
import { type OpenTab, readTabs } from '../../../../shared/browser/tabs.ts';
import { closeBackgroundTab } from '../../../abilities/browser/bridge/background-tab.ts';
import { browserCommand } from '../../../abilities/browser/bridge/commands.ts';

const COMMAND_MS = 20_000;
const OPEN_MS = 45_000;

/** The helper is older than the program, and does not know a command. */
export class Outdated extends Error {
  override readonly name = 'Outdated';
}

async function command(name: string, params: UnknownRecord = {}, timeoutMs = COMMAND_MS): Promise<unknown> {
  const { ok, result, error = '' } = await browserCommand(name, params, timeoutMs);
  if (ok) return result;
  throw /unknown command/i.test(error) ? new Outdated(error) : new Error(error || `${name} failed`);
}

/** The run was stopped while the tool waited. */
export class Stopped extends Error {
  override readonly name = 'Stopped';
  constructor() {
    super('stopped');
  }
}

export function checkAbort(signal: AbortSignal): void {
  if (signal.aborted) throw new Stopped();
}

/** Throws a `Stopped` as soon as the run is stopped. The work itself goes on. */
async function whileRunning<Result>(work: Promise<Result>, signal: AbortSignal): Promise<Result> {
  const outcome = await unlessAborted(
    work.then((result) => ({ result })),
    signal,
    null,
  );
  if (!outcome) throw new Stopped();
  return outcome.result;
}

/** Runs an action in the page of a tab. `extra` goes beside its arguments. */
export type PageAction = (
  tabId: number,
  action: string,
  args?: UnknownRecord,
  timeoutMs?: number,
  extra?: UnknownRecord,
) => Promise<UnknownRecord>;

/** None is waited for once the run is stopped, but for those that clean up. */
export function pageActions(name: 'youtube.run' | 'clips.run', signal: AbortSignal): PageAction {
  return async (tabId, action, args = {}, timeoutMs = COMMAND_MS, extra = {}) => {
    const ask = () => command(name, { tabId, action, args, ...extra }, timeoutMs);
    if (action.endsWith('Stop')) return asRecord(await ask());
    checkAbort(signal);
    return asRecord(await whileRunning(ask(), signal));
  };
}

export async function tabInFront(): Promise<OpenTab | undefined> {
  const [tab] = readTabs([await command('tabs.current').catch(() => null)]);
  return tab;
}

async function newTab(url: string, active: boolean): Promise<number> {
  try {
    return asNumber(asRecord(await command('tabs.open', { url, active }, OPEN_MS)).tabId);
  } catch (error) {
    const left = tabLeftBy(errorMessage(error));
    if (left !== undefined) closeBackgroundTab(left);
    throw error;
  }
}

/**
 * Gives the new tab's number. None is left whose page could not be loaded, or that opens only once the run has been
 * stopped. Whether it comes to the front depends on how the agent works.
 */
export async function openTab(url: string, active: boolean, signal: AbortSignal): Promise<number> {
  checkAbort(signal);
  const opening = newTab(url, active);
  try {
    return await whileRunning(opening, signal);
  } catch (error) {
    if (error instanceof Stopped) opening.then(closeBackgroundTab, () => {});
    throw error;
  }
}

export async function bringToFront(tabId: number | undefined): Promise<void> {
  if (tabId !== undefined) await command('tabs.activate', { tabId }).catch(() => {});
}

/** Shows another tab, unless the person has gone on to one of their own since `tabId` took the front. */
export async function handBack(tabId: number, earlier: number | undefined): Promise<void> {
  if (earlier !== tabId && (await tabInFront())?.tabId === tabId) await bringToFront(earlier);
}

/** Closes one of the tool's own tabs, and leaves the person in the tab that they were in. */
export async function closeTab(tabId: number, earlier: number | undefined): Promise<void> {
  await handBack(tabId, earlier);
  await command('tabs.close', { tabId }).catch(() => {});
}
