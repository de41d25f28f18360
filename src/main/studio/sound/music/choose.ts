// Chooses one track: from the user's folders, or from the free catalogue when nothing there is good enough.
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import type { TranscriptWords } from '../../../../shared/video/footage/resolve-edl.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { refuse } from '../../../core/files/guard.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import type { MusicLimits, MusicPick as ChosenMusic, VideoForMusic } from '../../video-projects/slots.ts';
import type { SoundEntry } from '../library/entry.ts';
import { entriesWithin, libraryState } from '../library/library.ts';
import type { SoundPick } from '../ranking/pick.ts';
import { type SoundTimeline, timelineFromEdl } from '../spotting/timeline.ts';
import { type Taste, tasteBoost } from '../taste/boost.ts';
import { judgeMusic } from '../taste/judge-music.ts';
import { catalogMusic } from './catalogue-music.ts';
import { makeBrief } from './make-brief.ts';
import { rankMusic } from './rank-music.ts';
import { contextFromTimeline, type MusicContext, type MusicPick } from './score-track.ts';

/** A score with which the user's own folders need no help. */
const GOOD_ENOUGH = 0.55;
/** Whoever asks for music waits a minute. What has come by then is chosen from. */
const CATALOGUE_MS = 40 * SECOND_MS;

const NO_MUSIC = 'No music that fits was found in your folders or the free library.';
const STILL_MEASURING = 'Your folders are still being measured, so ask again in a few minutes.';

/** The index may name a file that has been deleted since. */
function isThere({ entry: { path } }: SoundPick): boolean {
  return statOrNull(path)?.isFile() === true && refuse(path) === null;
}

/** `rank` orders some sounds; those of the catalogue without the user's taste. */
async function bestOf<Pick extends SoundPick>(
  rank: (entries: readonly SoundEntry[], taste?: Taste) => Promise<Pick[]>,
  fromCatalog: (() => Promise<SoundEntry[]>) | null,
  mayRead: MusicLimits['mayRead'],
): Promise<Pick | undefined> {
  const own = (await rank(await entriesWithin(mayRead), tasteBoost)).find(isThere);
  if (!fromCatalog || (own && own.score >= GOOD_ENOUGH)) return own;
  const [found] = await rank(await fromCatalog());
  return found && found.score > (own?.score ?? -1) ? found : own;
}

function chosen({ entry, why, gainDb }: SoundPick): ChosenMusic & { ok: true } {
  const { path, name, credit } = entry;
  return {
    ok: true,
    path,
    title: credit?.title ?? name,
    license: credit?.license ?? 'own',
    ...(credit?.needsCredit && { attribution: credit.line }),
    why,
    gainDb,
  };
}

async function chosenMusic(pick: MusicPick | undefined): Promise<ChosenMusic> {
  if (!pick) {
    const { scanning } = await libraryState();
    return { ok: false, message: scanning ? `${NO_MUSIC} ${STILL_MEASURING}` : NO_MUSIC };
  }
  return { ...chosen(pick), startSec: pick.startSec };
}

async function bestMusic(
  context: MusicContext,
  { online = true, signal, mayRead, insteadOf }: MusicLimits & { online?: boolean },
): Promise<ChosenMusic> {
  const { brief, durationSec } = context;
  if (insteadOf) await judgeMusic(insteadOf, 'skip');
  const query = [...brief.mood.slice(0, 4), ...brief.styles, 'instrumental'].join(' ');
  const fetchMusic = () => {
    const inTime = eitherSignal(AbortSignal.timeout(CATALOGUE_MS), signal);
    return catalogMusic(query, durationSec, inTime);
  };
  const pick = await bestOf(
    (entries, taste) => {
      const others = entries.filter(({ path }) => path !== insteadOf);
      return rankMusic(others, context, { taste });
    },
    online ? fetchMusic : null,
    mayRead,
  );
  return chosenMusic(pick);
}

export interface EdlMusicOptions extends MusicLimits {
  words?: TranscriptWords;
  request?: string;
  online?: boolean;
}

export function cutsPerMinute({ cuts, durationSec }: Pick<SoundTimeline, 'cuts' | 'durationSec'>): number {
  return durationSec > 0 ? (cuts.length / durationSec) * 60 : 0;
}

export async function pickMusicForEdl(edl: EDL, options: EdlMusicOptions = {}): Promise<ChosenMusic> {
  const { words = {}, request, signal, online, mayRead } = options;
  const timeline = timelineFromEdl(edl, words);
  const brief = await makeBrief(
    {
      request: request || edl.name || 'background music',
      transcript: timeline.words.map(({ text }) => text).join(' '),
      durationSec: timeline.durationSec,
      cutsPerMinute: cutsPerMinute(timeline),
    },
    { signal },
  );
  const insteadOf = edl.audio.music?.path;
  return bestMusic(contextFromTimeline(timeline, brief), { online, signal, mayRead, insteadOf });
}

/** For a video that was planned, and has no recording behind it. */
export async function pickVideoMusic(video: VideoForMusic, limits: MusicLimits = {}): Promise<ChosenMusic> {
  const { request, transcript, scenes, durationSec, cuts, speechFrac } = video;
  const brief = await makeBrief(
    { request, transcript, scenes, durationSec, cutsPerMinute: cutsPerMinute(video) },
    { signal: limits.signal },
  );
  return bestMusic({ brief, durationSec, cuts, speechFrac }, limits);
}
