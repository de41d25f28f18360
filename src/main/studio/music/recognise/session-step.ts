// The first step: a music player on this computer may simply say what it plays.
import { isBrowserConnected } from '../../../abilities/browser/bridge/helpers-present.ts';
import { openTabs } from '../../../abilities/browser/bridge/open-tabs.ts';
import { mediaStatus } from '../../../abilities/desktop/system/media-session.ts';
import { namedTexts, type SongMatch } from '../match.ts';
import { judgeSession, type SessionVerdict } from './judge-session.ts';

async function audibleTabUrls(): Promise<string[]> {
  const tabs = isBrowserConnected() ? await openTabs() : null;
  return (tabs ?? []).filter(({ audible }) => audible).map(({ url }) => url);
}

export async function fromSession(): Promise<{ verdict: SessionVerdict; match: SongMatch | null }> {
  const status = await mediaStatus().catch(() => null);
  let verdict = judgeSession(status);
  if (verdict.kind === 'browser-video') verdict = judgeSession(status, await audibleTabUrls());
  if (!status || !verdict.trust) return { verdict, match: null };
  const { artist, app } = namedTexts({ artist: status.artist, app: status.app });
  const match: SongMatch = {
    title: status.title.trim(),
    ...(artist && { artist }),
    source: 'session',
    confidence: verdict.confidence,
    ...(app && { app }),
  };
  return { verdict, match };
}
