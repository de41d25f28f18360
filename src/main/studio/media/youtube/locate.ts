// Which video the agent means: one that is open in a tab, or one that must be opened first.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { openTabs } from '../../../abilities/browser/bridge/open-tabs.ts';
import { str, tabOf } from '../../../agent/tools/arguments.ts';
import { tabInFront } from '../web/helper.ts';
import { isWatchPage, parseVideoId, watchAddress } from './video-link.ts';

export type Location =
  | { tabId: number; videoId: string }
  /** The address to open. */
  | { open: string; videoId: string }
  /** A sentence for the agent. */
  | { error: string };

const toOpen = (videoId: string): Location => ({ open: watchAddress(videoId), videoId });

export async function locate(args: UnknownRecord): Promise<Location> {
  const url = str(args.url).trim();
  const id = parseVideoId([url, str(args.video), str(args.id)].find((text) => text.trim()) ?? '');
  if (url && !id) {
    return {
      error: `${url} is not a YouTube video address. For a video file on this computer use video.transcribe.`,
    };
  }
  const watching = ((await openTabs()) ?? [])
    .filter((tab) => isWatchPage(tab.url))
    .map((tab) => ({ ...tab, videoId: parseVideoId(tab.url) }));
  const { tabId } = tabOf(args);
  const named = watching.find((tab) => tab.tabId === tabId && (!id || tab.videoId === id));
  if (named) return { tabId: named.tabId, videoId: named.videoId };
  if (id) {
    const showing = watching.filter(({ videoId }) => videoId === id);
    const tab = showing.find(({ active }) => active) ?? showing[0];
    return tab ? { tabId: tab.tabId, videoId: id } : toOpen(id);
  }

  const front = await tabInFront();
  const inFront = parseVideoId(front?.url);
  if (front && inFront)
    return isWatchPage(front.url) ? { tabId: front.tabId, videoId: inFront } : toOpen(inFront);
  const [only, ...others] = watching;
  if (!only) return { error: 'No YouTube video is open. Pass its address as "url".' };
  return others.length === 0
    ? { tabId: only.tabId, videoId: only.videoId }
    : {
        error: `${watching.length} YouTube videos are open and none is in front. Pass the one you mean as "url".`,
      };
}
