// "clips.run": finding a page's video, taking the sound out of its file, or recording it as it plays.
import { asNumber, asRecord, asString, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import { poll } from '../tabs.ts';
import { MediaPage } from './media-page.ts';

/** Undefined while the tab is between two pages. */
async function lookAtClip(tabId: number) {
  const page = await MediaPage.of(tabId).catch(() => null);
  if (!page) return undefined;
  const [clip, around] = await Promise.all([page.ask('lookAtClip'), page.askTop('lookAtClip')]);
  const { title, caption, login, ogVideo } = around;
  const own = page.isTop ? [] : around.candidates;
  return { ...clip, title, caption, login, ogVideo, candidates: [...clip.candidates, ...own] };
}

async function probe(tabId: number, args: UnknownRecord) {
  const seen = await poll(asNumber(args.waitMs), async () => {
    const clip = await lookAtClip(tabId);
    return clip?.found || clip?.login ? clip : undefined;
  });
  return seen ?? (await lookAtClip(tabId)) ?? { found: false };
}

/** What plays is for the program, never for the person's ears. */
export async function startRecording(tabId: number, args: UnknownRecord, mute: boolean) {
  if (mute) await chrome.tabs.update(tabId, { muted: true });
  const page = await MediaPage.of(tabId);
  const toSec = asNumber(args.toSec);
  return page.ask('startRecording', {
    rate: asNumber(args.rate, 1),
    fromSec: asNumber(args.fromSec),
    sliceSec: asNumber(args.sliceSec, 120),
    ...(toSec > 0 && { toSec }),
  });
}

export async function recordingAction(tabId: number, action: string): Promise<unknown> {
  const page = await MediaPage.of(tabId);
  return action === 'audioTake' ? page.ask('takeRecording') : page.ask('stopRecording');
}

export async function runInClip(params: UnknownRecord): Promise<unknown> {
  const tabId = asNumber(params.tabId);
  const action = asString(params.action);
  const args = asRecord(params.args);
  const key = asString(args.key);
  switch (action) {
    case 'probe':
      return probe(tabId, args);
    case 'audioFetch':
      return (await MediaPage.of(tabId)).ask('startFetch', { url: asString(args.url), key });
    case 'audioFetchState':
      return (await MediaPage.of(tabId)).ask('fetchState', { key });
    case 'audioFetchTake':
      return (await MediaPage.of(tabId)).ask('takeChunk', { key, index: asNumber(args.index) });
    case 'audioFetchStop':
      return (await MediaPage.of(tabId)).ask('stopFetch', { key });
    case 'audioStart':
      return startRecording(tabId, args, params.mute === true);
    case 'audioTake':
    case 'audioStop':
      return recordingAction(tabId, action);
    default:
      throw new Error(`unknown command "${action}" of clips.run`);
  }
}
