// Orders tracks by how well they suit a video.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import type { SoundKind } from '../analysis/features.ts';
import type { SoundEntry } from '../library/entry.ts';
import { bestPicks } from '../ranking/best-picks.ts';
import type { Taste } from '../taste/boost.ts';
import { type MusicContext, type MusicPick, scoreTrack } from './score-track.ts';

const USUAL_LIMIT = 6;
/** Of two that suit the video as well, nobody has to name the maker of the other one. */
const CREDIT_COST = 0.1;
/** For a track that is told to have the mood, or the sound, that the video wants. */
const NAMED = 0.15;
const MUSICAL: readonly (SoundKind | undefined)[] = ['music', 'loop', 'ambience', undefined];

function rank(entry: SoundEntry, context: MusicContext, taste?: Taste): MusicPick | null {
  const { id, features, words, description, credit } = entry;
  const { mood, styles, avoid } = context.brief;
  if (!MUSICAL.includes(features?.kind) || avoid.some((word) => words.includes(word.toLowerCase())))
    return null;
  const pick = scoreTrack(entry, context);
  if (!pick) return null;
  let { score } = pick;
  const why = [...pick.why];
  const text = description?.toLowerCase() ?? '';
  // What people say of a track tells its mood more surely than its key does.
  const isTold = (word: string) => words.includes(word) || text.includes(word);
  const [moods, sounds] = [mood.filter(isTold), styles.filter(isTold)];
  const named = [...moods, ...sounds];
  if (named.length > 0) {
    score = Math.min(1.2, score + (moods.length > 0 ? NAMED : 0) + (sounds.length > 0 ? NAMED : 0));
    why.unshift(`it is ${named.join(', ')}`);
  }
  if (credit?.needsCredit) score = Math.max(0, score - CREDIT_COST);
  const liking = taste?.(id, 'music', features, words);
  if (liking) score = Math.max(0, score + 0.2 * liking.boost);
  if (liking?.why) why.push(liking.why);
  return { ...pick, why, score: roundTo(score, 3) };
}

/** The best first. */
export async function rankMusic(
  entries: readonly SoundEntry[],
  context: MusicContext,
  { taste, limit = USUAL_LIMIT }: { taste?: Taste; limit?: number } = {},
): Promise<MusicPick[]> {
  return bestPicks(entries, limit, (entry) => rank(entry, context, taste));
}
