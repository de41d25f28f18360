// Commands for a Google Meet call: who is in it, what is said, and a line in its chat.
import { asNumber, asString, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import { Page } from '../frames.ts';
import { hasId, poll, tabFor } from '../tabs.ts';

const MEET_PAGES = 'https://meet.google.com/*';
const CHAT_OPENS_MS = 3000;
const SEND_MS = 2000;

/** The first tab in which the user is in a call. */
async function callPage(): Promise<Page> {
  for (const tab of (await chrome.tabs.query({ url: MEET_PAGES })).filter(hasId)) {
    // A tab that is still loading, or was put to sleep, is in no call.
    const page = await Page.topOf(tab).catch(() => null);
    if (page && (await page.ask(page.top, 'meetState')).state === 'in-call') return page;
  }
  throw new Error('no Google Meet call is open in this browser');
}

export async function meetState(params: UnknownRecord) {
  const page = params.tabId == null ? await callPage() : await Page.topOf(await tabFor(params));
  return page.ask(page.top, 'meetState');
}

export async function meetRoster() {
  const page = await callPage();
  return page.ask(page.top, 'meetRoster');
}

export async function meetCaptions({ after }: UnknownRecord) {
  const page = await callPage();
  return page.ask(page.top, 'meetCaptions', asNumber(after));
}

/** Tells everybody in the call something. The chat is left as it was, open or closed. */
export async function meetHeadsUp({ text }: UnknownRecord) {
  const message = asString(text).trim();
  if (!message) throw new Error('there is nothing to say');
  const page = await callPage();
  const { top } = page;
  const isOpen = () => page.ask(top, 'meetChatIsOpen');
  const wasOpen = await isOpen();
  if (!wasOpen) await page.ask(top, 'meetToggleChat');
  try {
    if (!(await poll(CHAT_OPENS_MS, isOpen))) throw new Error("the call's chat did not open");
    await page.ask(top, 'meetWriteMessage', message);
    if (!(await poll(SEND_MS, () => page.ask(top, 'meetSendMessage'))))
      throw new Error('the message could not be sent');
    if (!(await poll(SEND_MS, () => page.ask(top, 'meetMessageIsSent'))))
      throw new Error('the message was not taken');
  } finally {
    if (!wasOpen && (await isOpen())) await page.ask(top, 'meetToggleChat');
  }
  return { sent: message };
}
