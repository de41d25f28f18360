// Music that is chosen for an edit, when the user names none.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { MINUTE_MS, withTimeout } from '../../../../shared/basics/time.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import type { Edited } from '../edits/operation.ts';
import type { MusicLimits, MusicPick } from '../../video-projects/slots.ts';
import { musicFromPick } from '../edits/sound.ts';
import { pickMusicForEdl } from '../slots.ts';
import { loadWords } from '../store/edl-store.ts';

const MUSIC_PICK_MS = MINUTE_MS;

async function pick(edl: EDL, request: string, { signal, mayRead }: MusicLimits): Promise<MusicPick> {
  const choose = pickMusicForEdl.current;
  if (!choose)
    return { ok: false, message: 'there is no sound library to choose from. Name a sound file instead' };
  try {
    const choosing = choose(edl, { words: loadWords(edl), request, signal, mayRead });
    const picked = await withTimeout(choosing, MUSIC_PICK_MS, 'choosing music took too long');
    if (picked.ok && !statOrNull(picked.path)?.isFile())
      return { ok: false, message: 'the chosen music file is not on this computer' };
    return picked;
  } catch (error) {
    return { ok: false, message: errorMessage(error) };
  }
}

/** Without music that fits, the edit stays as it is and its sentence says why. */
export async function chooseMusic(edl: EDL, request: string, limits: MusicLimits = {}): Promise<Edited> {
  return musicFromPick(edl, await pick(edl, request, limits));
}
