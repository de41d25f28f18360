// Tabs, addresses and the history.
import { asNumber, asString, asTrimmed, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import { DAY_MS } from '../../../src/shared/basics/time.ts';
import { couldNotLoad } from '../../../src/shared/browser/protocol.ts';
import { aboutTab, afterAction, bringForward, hasId, tabFor, tabInFront, whenLoaded } from '../tabs.ts';
import { Page } from '../frames.ts';

const LOAD_MS = 20_000;
const EXTENSIONS_PAGE = /^[a-z]+:\/\/extensions(?:\/|$)/;
/** "localhost:3000" is a host and a port, not a scheme. */
const HAS_SCHEME = /^[a-z][a-z\d+.-]*:(?!\d)/i;

/** Local files stay closed: the program guards which of them the agent may read. */
function webAddress(given: unknown): string {
  const text = asTrimmed(given);
  const url = URL.parse(HAS_SCHEME.test(text) ? text : `https://${text}`);
  if (!url?.protocol.startsWith('http')) throw new Error(`"${text}" is not a web address`);
  return url.href;
}

/** A site that cannot be reached leaves the browser's error page, and a tab that looks loaded. */
async function arrival(tabId: number) {
  const about = await whenLoaded(tabId, LOAD_MS);
  const problem = about.stillLoading ? '' : await Page.of({ tabId }).then(() => '', String);
  if (problem.includes('error page')) throw new Error(couldNotLoad(about.url, tabId));
  return about;
}

export async function listTabs() {
  const [tabs, front] = await Promise.all([chrome.tabs.query({}), tabInFront()]);
  // Every window has an active tab. The one that counts is the one that the person is looking at.
  return tabs
    .filter(hasId)
    .map((tab) => ({ ...aboutTab(tab), active: tab.id === front?.id, audible: tab.audible }));
}

export async function currentTab(params: UnknownRecord) {
  return aboutTab(await tabFor(params));
}

export async function openTab({ url: given, active, background, wait }: UnknownRecord) {
  const url = EXTENSIONS_PAGE.test(asString(given)) ? asString(given) : webAddress(given);
  const inFront = active !== false && background !== true;
  const tab = (await tabInFront())
    ? await chrome.tabs.create({ url, active: inFront })
    : (await chrome.windows.create({ url, focused: inFront }))?.tabs?.[0];
  if (!hasId(tab)) throw new Error('the browser would not open a tab');
  if (inFront) await bringForward(tab);
  return wait === false ? aboutTab(tab) : arrival(tab.id);
}

export async function activateTab(params: UnknownRecord) {
  const tab = await tabFor({ tabId: asNumber(params.tabId) });
  await bringForward(tab);
  return aboutTab(tab);
}

export async function closeTab(params: UnknownRecord) {
  const tab = await tabFor({ tabId: asNumber(params.tabId) });
  await chrome.tabs.remove(tab.id);
  return { closed: tab.id, url: tab.url };
}

export async function navigate(params: UnknownRecord) {
  const { id } = await tabFor(params);
  await chrome.tabs.update(id, { url: webAddress(params.url) });
  return arrival(id);
}

export async function goBack(params: UnknownRecord) {
  const page = await Page.of(params).catch(() => null);
  const tab = page?.tab ?? (await tabFor(params));
  // The browser's own Back skips every page that no person has touched, which is all of the agent's.
  if (!(page && (await page.ask(page.top, 'goBack')))) await chrome.tabs.goBack(tab.id);
  const now = await afterAction(tab);
  if ('url' in now && now.url === tab.url) throw new Error('there is no earlier page in this tab');
  return now;
}

export async function searchHistory({ query, days, max }: UnknownRecord) {
  const visits = await chrome.history.search({
    text: asString(query),
    startTime: Math.max(0, Date.now() - asNumber(days, 7) * DAY_MS),
    maxResults: Math.max(1, Math.round(asNumber(max, 20))),
  });
  return visits.map(({ title, url, lastVisitTime = 0, visitCount }) => ({
    title,
    url,
    lastVisit: new Date(lastVisitTime).toISOString(),
    visits: visitCount,
  }));
}
