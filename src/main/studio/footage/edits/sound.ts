// The sound of an edit: its own level, music under it, and effects on its graphics.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import { upperFirst } from '../../../../shared/text/strings.ts';
import type { EDL, FootageMusic } from '../../../../shared/video/footage/edl.ts';
import type { Edited } from './operation.ts';

/** Music that is chosen by its sound comes with these levels too. */
const USUAL_MUSIC_DB = { underVoice: -20, alone: -8 };
const LONGEST_CREDIT = 160;
const LONGEST_TITLE = 120;

const musicLevel = (db: number) => clamp(db, -40, 0);

/** A silent recording has nothing that its music should stay below. */
function usualMusicDb({ sources }: EDL): number {
  return sources.some(({ hasAudio }) => hasAudio) ? USUAL_MUSIC_DB.underVoice : USUAL_MUSIC_DB.alone;
}

export interface AudioOptions {
  gainDb?: number;
  /** A path, or null to take the music out. */
  music?: string | null;
  musicDb?: number;
  duck?: boolean;
  sfx?: boolean;
}

export function setAudio(edl: EDL, { gainDb, music, musicDb, duck = true, sfx }: AudioOptions): Edited {
  let { audio } = edl;
  const did: string[] = [];
  if (isFiniteNumber(gainDb)) {
    audio = { ...audio, gainDb: clamp(gainDb, -30, 12) };
    did.push(`set the sound to ${audio.gainDb >= 0 ? '+' : ''}${audio.gainDb} dB`);
  }
  if (music === null) {
    audio = { ...audio, music: null };
    did.push('took the music out');
  } else if (music !== undefined) {
    audio = { ...audio, music: { path: music, gainDb: musicLevel(musicDb ?? usualMusicDb(edl)), duck } };
    did.push('put music under it, quieter while someone talks');
  } else if (isFiniteNumber(musicDb) && audio.music) {
    audio = { ...audio, music: { ...audio.music, gainDb: musicLevel(musicDb) } };
    did.push(`set the music to ${musicLevel(musicDb)} dB`);
  }
  if (sfx !== undefined) {
    audio = { ...audio, sfx };
    did.push(`turned the sound effects ${sfx ? 'on' : 'off'}`);
  }
  return { edl: { ...edl, audio }, did: upperFirst(did.join(', ')) || 'Nothing to change in the sound' };
}

/** What choosing music gives. */
export type MusicPick =
  | {
      ok: true;
      path: string;
      gainDb?: number;
      startSec?: number;
      fadeOutAtSec?: number;
      /** "own" for the user's own files. */
      license?: string;
      attribution?: string;
      title?: string;
      /** Why it was chosen, the best reason first. */
      why?: readonly string[];
    }
  | { ok: false; message?: string };

export function musicFromPick(edl: EDL, pick: MusicPick): Edited {
  if (!pick.ok || !pick.path) {
    const message = pick.ok ? '' : pick.message;
    return {
      edl,
      did: message ? `No music: ${message.replace(/\.$/, '')}` : 'Found no music that fits, so there is none',
    };
  }
  const { gainDb, startSec = 0, fadeOutAtSec = 0, license, title, why = [] } = pick;
  const credit = license === 'own' ? '' : (pick.attribution ?? '').trim().slice(0, LONGEST_CREDIT);
  const music: FootageMusic = {
    path: pick.path,
    gainDb: musicLevel(isFiniteNumber(gainDb) ? gainDb : usualMusicDb(edl)),
    duck: true,
    ...(isFiniteNumber(startSec) && startSec > 0 && { startSec }),
    ...(isFiniteNumber(fadeOutAtSec) && fadeOutAtSec > 0 && { fadeOutAtSec }),
    ...(credit && { credit }),
    ...(title && { title: title.slice(0, LONGEST_TITLE) }),
  };
  const reason = why[0] ? ` (${why[0]})` : '';
  const licence = license && license !== 'own' ? `. Its licence is ${license}` : '';
  const terms = credit ? `${licence}, with this credit: ${credit}` : licence;
  return {
    edl: { ...edl, audio: { ...edl.audio, music } },
    did: `Chose music: ${title || 'a track'}${reason}, quieter while someone talks${terms}`,
  };
}
