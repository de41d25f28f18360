// What is remembered of the last helper that connected. It outlives Disconnect.
import { isFiniteNumber, isRecord } from '../../../../shared/basics/records.ts';
import { type BrowserId, isBrowserId } from '../../../../shared/browser/browsers.ts';
import { logger } from '../../../core/log/logger.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';

const HELPER_FILE = 'browser-helper.json';

let loaded: { file: string; record: { at?: unknown; browser?: unknown } } | undefined;

function helperRecord() {
  const file = dataPath(HELPER_FILE);
  if (loaded?.file !== file) loaded = { file, record: readStoredJson(file, isRecord) ?? {} };
  return isFiniteNumber(loaded.record.at) ? loaded.record : null;
}

export function hasHelperRecord(): boolean {
  return helperRecord() !== null;
}

export function rememberedBrowser(): BrowserId | null {
  const browser = helperRecord()?.browser;
  return isBrowserId(browser) ? browser : null;
}

export function rememberHelper({ version, browser }: { version: string; browser: BrowserId | null }): void {
  const record = { at: Date.now(), version, browser };
  loaded = { file: dataPath(HELPER_FILE), record };
  try {
    writeStoredJson(loaded.file, record);
  } catch (error) {
    logger('bridge').warn("could not note the helper's browser:", error);
  }
}
