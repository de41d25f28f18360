// The tabs of the person's browser, as its helper tells them.
import { asList, asNumber, asRecord, asString } from '../basics/records.ts';

export interface OpenTab {
  tabId: number;
  title: string;
  url: string;
  /** The one that the person is looking at. */
  active: boolean;
  /** It makes sound. */
  audible: boolean;
}

export function readTabs(answer: unknown): OpenTab[] {
  return asList(answer)
    .map(asRecord)
    .map(({ tabId, title, url, active, audible }) => ({
      tabId: asNumber(tabId),
      title: asString(title),
      url: asString(url),
      active: active === true,
      audible: audible === true,
    }))
    .filter(({ tabId }) => tabId > 0);
}
