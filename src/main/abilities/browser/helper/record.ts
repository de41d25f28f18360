// What is remembered of the last helper that connected. It outlives Disconnect.
import { orElse } from '../../../../shared/basics/attempt.ts';
import { asRecord, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { type BrowserId, isBrowserId } from '../../../../shared/browser/browsers.ts';
import { KeptState } from '../../../core/store/kept-state.ts';

const HELPER_FILE = 'browser-helper.json';

const kept = new KeptState(HELPER_FILE, asRecord);

function helperRecord() {
  const record = orElse(() => kept.current, null);
  return isFiniteNumber(record?.at) ? record : null;
}

export function hasHelperRecord(): boolean {
  return helperRecord() !== null;
}

export function rememberedBrowser(): BrowserId | null {
  const browser = helperRecord()?.browser;
  return isBrowserId(browser) ? browser : null;
}

export function rememberHelper({ version, browser }: { version: string; browser: BrowserId | null }): void {
  kept.note(() => ({ at: Date.now(), version, browser }));
}
