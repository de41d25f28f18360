// A picture of a tab, with or without the numbers of its controls drawn on it.
import { asRecord, asString, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import { within } from '../../../src/shared/basics/time.ts';
import { Page } from '../frames.ts';
import { type Tab, tabFor } from '../tabs.ts';
import { stateOf } from './reading.ts';

const CAPTURE_MS = 12_000;
const DEBUGGER_PROTOCOL = '1.3';
const JPEG_QUALITY = 80;

type Format = 'png' | 'jpeg';

/** The only way to see a tab that is not showing. The browser says so in a bar for as long as it lasts. */
async function captureByDebugger({ id: tabId }: Tab, format: Format, wholePage: boolean): Promise<string> {
  await chrome.debugger.attach({ tabId }, DEBUGGER_PROTOCOL);
  try {
    const shot = chrome.debugger.sendCommand({ tabId }, 'Page.captureScreenshot', {
      format,
      quality: JPEG_QUALITY,
      captureBeyondViewport: wholePage,
    });
    const data = asString(asRecord(await within(CAPTURE_MS, shot, null)).data);
    if (!data) throw new Error('the tab did not draw itself — bring it forward with tabs.activate');
    return `data:image/${format};base64,${data}`;
  } finally {
    await chrome.debugger.detach({ tabId }).catch(() => {});
  }
}

async function capture(tab: Tab, format: Format, wholePage: boolean): Promise<string> {
  const isShowing = async () => (await tabFor({ tabId: tab.id })).active;
  if (!wholePage && (await isShowing())) {
    const shot = chrome.tabs
      .captureVisibleTab(tab.windowId, { format, quality: JPEG_QUALITY })
      .catch(() => null);
    const dataUrl = await within(CAPTURE_MS, shot, null);
    // Had the person changed tabs meanwhile, this would be a picture of theirs.
    if (dataUrl && (await isShowing())) return dataUrl;
  }
  return captureByDebugger(tab, format, wholePage);
}

export async function screenshot(params: UnknownRecord) {
  const tab = await tabFor(params);
  const wholePage = params.fullPage === true;
  if (params.clean === true) return { dataUrl: await capture(tab, 'png', wholePage) };

  const page = await Page.of({ tabId: tab.id }).catch(() => null);
  if (!page) return { dataUrl: await capture(tab, 'jpeg', wholePage) };
  const state = await stateOf(page);
  try {
    await page.askAll(
      'drawMarks',
      state.elements.filter(({ inView }) => inView).map(({ ref }) => ref),
    );
    await page.drawn();
    return { dataUrl: await capture(tab, 'jpeg', wholePage), state };
  } finally {
    await page.askAll('clearMarks').catch(() => {});
  }
}
