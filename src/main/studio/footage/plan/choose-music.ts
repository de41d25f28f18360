// Music that is chosen for an edit, when the user names none.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import type { Edited } from '../edits/operation.ts';
import { type MusicPick, musicFromPick } from '../edits/sound.ts';
import { type MusicLimits, pickMusicForEdl } from '../slots.ts';
import { loadWords } from '../store/edl-store.ts';

const MUSIC_PICK_MS = MINUTE_MS;

async function pick(edl: EDL, request: string, { signal, mayRead }: MusicLimits): Promise<MusicPick> {
  const choose = pickMusicForEdl.current;
  if (!choose)
    return { ok: false, message: 'there is no sound library to choose from. Name a sound file instead' };
  const { promise: late, reject } = Promise.withResolvers<never>();
  const limit = setTimeout(() => reject(new Error('choosing music took too long')), MUSIC_PICK_MS);
  try {
    const picked = await Promise.race([
      choose(edl, { words: loadWords(edl), request, signal, mayRead }),
      late,
    ]);
    if (picked.ok && !statOrNull(picked.path)?.isFile())
      return { ok: false, message: 'the chosen music file is not on this computer' };
    return picked;
  } catch (error) {
    return { ok: false, message: errorMessage(error) };
  } finally {
    clearTimeout(limit);
  }
}

/** Without music that fits, the edit stays as it is and its sentence says why. */
export async function chooseMusic(edl: EDL, request: string, limits: MusicLimits = {}): Promise<Edited> {
  return musicFromPick(edl, await pick(edl, request, limits));
}
