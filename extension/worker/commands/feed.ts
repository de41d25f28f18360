// Reads a feed, or the comments below a post, while scrolling: long ones drop what has scrolled away.
import { asNumber, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import { sleep } from '../../../src/shared/basics/time.ts';
import type { FeedItem } from '../../page/chats/feed.ts';
import { Page } from '../frames.ts';
import { aboutTab, poll } from '../tabs.ts';

const SETTLE_MS = 200;
const LOADING_MS = 2000;

export async function feed(params: UnknownRecord) {
  const what = params.what === 'comments' ? 'comments' : 'posts';
  const max = asNumber(params.max, 10);
  const deadline = Date.now() + asNumber(params.timeoutMs, 40_000);
  const page = await Page.of(params);
  const settled = () => Promise.all([page.drawn(), sleep(SETTLE_MS)]);
  const scrollDown = async () => (await page.ask(page.top, 'scroll', { direction: 'down' })).moved;
  const found = new Map<string, FeedItem>();
  let expanded = 0;
  let stopped = '';
  while (!stopped) {
    const opened = params.expand === false ? 0 : await page.ask(page.top, 'unfoldPosts', what);
    expanded += opened;
    if (opened > 0) await settled();
    for (const item of await page.ask(page.top, 'feedItems', what))
      found.set(item.link ?? [item.author, item.time, item.text].join('\n'), item);
    if (found.size >= max) stopped = 'the number asked for was reached';
    else if (Date.now() >= deadline) stopped = 'the time was up';
    else if (!(await poll(LOADING_MS, scrollDown))) stopped = 'the end of the page was reached';
    else await settled();
  }
  const { title, url } = aboutTab(page.tab);
  return { what, title, url, stopped, expanded, items: [...found.values()].slice(0, max) };
}
