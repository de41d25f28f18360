// Commands for Shazam's site: to start its listening, and to read what it found.
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import { Page } from '../frames.ts';
import { poll, tabFor } from '../tabs.ts';

/** The page draws its button some time after it has loaded. */
const BUTTON_APPEARS_MS = 5000;

/** Whether the site may use the microphone, as the browser tells its page. */
async function microphoneOf({ tab, top }: Page): Promise<PermissionState | undefined> {
  const [answer] = await chrome.scripting.executeScript({
    target: { tabId: tab.id, documentIds: [top.documentId] },
    injectImmediately: true,
    // This function is sent to the page as text.
    func: async () => (await navigator.permissions.query({ name: 'microphone' })).state,
  });
  return answer?.result;
}

/** Presses the listen button, unless the browser would refuse the microphone or has to ask for it first. */
export async function shazamStart(params: UnknownRecord) {
  const page = await Page.topOf(await tabFor(params));
  if (!(await page.ask(page.top, 'isShazam'))) return { clicked: false, reason: 'not-shazam' };
  const microphone = await microphoneOf(page);
  if (microphone === 'denied') return { clicked: false, reason: 'mic-denied' };
  if (microphone === 'prompt' && params.allowPrompt !== true)
    return { clicked: false, reason: 'needs-permission' };
  const clicked = await poll(BUTTON_APPEARS_MS, () => page.ask(page.top, 'shazamListen'));
  return clicked ? { clicked } : { clicked, reason: 'no-button' };
}

export async function shazamProbe(params: UnknownRecord) {
  const tab = await tabFor(params);
  const tabUrl = tab.url;
  try {
    const page = await Page.topOf(tab);
    const reading = await page.ask(page.top, 'shazamReading', params.light === true);
    return reading ? { ...reading, tabUrl } : { tabUrl, error: 'this is not Shazam' };
  } catch (error) {
    return { tabUrl, error: String(error) };
  }
}
