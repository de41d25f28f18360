// What a user does with the music of a video speaks for it, or against it.
import { entryById } from '../library/library.ts';
import { soundId } from '../library/entry.ts';
import { recordChoice, tasteEvents, type Verdict } from './events.ts';

const CONTEXT = 'music';
const MOST_WORDS = 20;

/** Once, however often the same video is saved. */
export async function judgeMusic(file: string, verdict: Verdict): Promise<void> {
  const entry = await entryById(soundId(file));
  const last = tasteEvents().findLast(({ context }) => context === CONTEXT);
  if (!entry || (last?.entryId === entry.id && last.verdict === verdict)) return;
  const { id, words, features } = entry;
  recordChoice({ entryId: id, context: CONTEXT, verdict, words: words.slice(0, MOST_WORDS), features });
}
