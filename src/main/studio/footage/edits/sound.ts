// The sound of an edit: its own level, music under it, and effects on its graphics.
import path from 'node:path';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import { upperFirst } from '../../../../shared/text/strings.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { playedPieces } from '../../../../shared/video/footage/pieces.ts';
import { musicLevel, pickedMusic, usualMusicDb } from '../../video-projects/projects/music.ts';
import { exactStamp } from '../../media/transcript/clock.ts';
import type { MusicPick } from '../../video-projects/slots.ts';
import type { Stretch } from '../request/edit-plan.ts';
import { cacheFor } from '../store/edl-store.ts';
import type { Edited } from './operation.ts';

const QUIETEST_DB = -30;
/** Something far away is much quieter than who speaks beside the camera. */
const LOUDEST_PART_DB = 24;

/** Music that is over before somebody speaks, or begins after that, is nearly as loud as they are. */
const INTRO_DB = -15;

/** Where nobody speaks, there is nothing that music should stay below. */
const isSpoken = (edl: EDL) =>
  isHeard(edl) && edl.sources.some(({ id, hasAudio }) => hasAudio && cacheFor(edl, id)?.words.length !== 0);

/** Whether anything of the recording's own sound is left. */
export function isHeard({ sources, ranges, cuts, audio: { muted = [] } }: EDL): boolean {
  const silent = sources.filter(({ hasAudio }) => !hasAudio).map(({ id }) => id);
  return playedPieces({ ranges, cuts: [...cuts, ...muted] }).some(
    ({ sourceId }) => !silent.includes(sourceId),
  );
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
    audio = { ...audio, gainDb: clamp(gainDb, QUIETEST_DB, 12) };
    did.push(`set the sound to ${audio.gainDb >= 0 ? '+' : ''}${audio.gainDb} dB`);
  }
  if (music === null) {
    audio = { ...audio, music: null };
    did.push('took the music out');
  } else if (music !== undefined) {
    audio = {
      ...audio,
      music: { path: music, gainDb: musicLevel(musicDb ?? usualMusicDb(isSpoken(edl))), duck },
    };
    did.push(
      isSpoken(edl) ? 'put music under it, quieter while someone talks' : `put ${path.basename(music)} on it`,
    );
  } else if (isFiniteNumber(musicDb) && audio.music) {
    audio = { ...audio, music: { ...audio.music, gainDb: musicLevel(musicDb) } };
    did.push(`set the music to ${musicLevel(musicDb)} dB`);
  }
  if (sfx !== undefined) {
    audio = { ...audio, sfx };
    did.push(`turned the sound effects ${sfx ? 'on' : 'off'}`);
  }
  if (did.length === 0) return { edl, did: 'Nothing to change in the sound', isMissing: true };
  return { edl: { ...edl, audio }, did: upperFirst(did.join(', ')) };
}

/** The picture goes on, and so does the music. `phrase` is what is said there, where it was named by that. */
export function muteStretch(edl: EDL, startMs: number, endMs: number, phrase = ''): Edited {
  const [source] = edl.sources;
  if (!source?.hasAudio) return { edl, did: 'The recording has no sound, so there was nothing to mute' };
  if (startMs >= source.durationMs)
    return {
      edl,
      did: `Nothing changed: the recording ends at ${exactStamp(source.durationMs)}`,
      isMissing: true,
    };
  const end = Math.min(endMs, source.durationMs);
  const muted = [...(edl.audio.muted ?? []), { sourceId: source.id, startMs, endMs: end }];
  const isWhole = startMs === 0 && end === source.durationMs;
  const when = `${exactStamp(startMs)}–${exactStamp(end)}`;
  const what = isWhole ? 'the recording' : phrase ? `"${phrase}" at ${when}` : when;
  return {
    edl: { ...edl, audio: { ...edl.audio, muted } },
    did: `Muted ${what}; its picture is whole, and there is no beep`,
  };
}

/** A second level of the same stretch takes the place of the first. */
export function levelStretch(edl: EDL, startMs: number, endMs: number, wantedDb: number): Edited {
  const [source] = edl.sources;
  if (!source?.hasAudio) return { edl, did: 'The recording has no sound', isMissing: true };
  const gainDb = clamp(wantedDb, QUIETEST_DB, LOUDEST_PART_DB);
  const part = { sourceId: source.id, startMs, endMs: Math.min(endMs, source.durationMs) };
  const others = playedPieces({ ranges: edl.audio.levels ?? [], cuts: [part] }, 0);
  const own = { sourceId: part.sourceId, inMs: part.startMs, outMs: part.endMs, gainDb };
  const levels = [...others, ...(gainDb === 0 ? [] : [own])].toSorted((one, two) => one.inMs - two.inMs);
  const how =
    gainDb === 0 ? 'as loud as the rest' : `${Math.abs(gainDb)} dB ${gainDb > 0 ? 'louder' : 'quieter'}`;
  return {
    edl: { ...edl, audio: { ...edl.audio, levels } },
    did: `Made ${exactStamp(part.startMs)}–${exactStamp(part.endMs)} ${how}`,
  };
}

/** The times are those of the recording. Of `others`, under which it is heard too, those go that are named anew. */
export function musicUnderPart(edl: EDL, { fromMs, toMs }: Stretch, others: readonly Stretch[] = []): Edited {
  const { music } = edl.audio;
  if (!music) return { edl, did: 'There is no music in this edit yet', isMissing: true };
  const words = cacheFor(edl)?.words ?? [];
  const isUsual = music.gainDb === usualMusicDb(true);
  const isAlone = isUsual && !words.some(({ s, e }) => s < toMs && e > fromMs);
  const gainDb = isAlone ? INTRO_DB : music.gainDb;
  const apart = others.filter((other) => other.toMs <= fromMs || other.fromMs >= toMs);
  const parts = [...apart, { fromMs, toMs }].toSorted((one, other) => one.fromMs - other.fromMs);
  const where = parts.map((part) => `from ${exactStamp(part.fromMs)} to ${exactStamp(part.toMs)}`);
  return {
    edl: { ...edl, audio: { ...edl.audio, music: { ...music, gainDb, parts } } },
    did: `The music is heard only ${where.join(' and ')} of the recording`,
  };
}

export function unmute(edl: EDL): Edited {
  const { muted = [], ...audio } = edl.audio;
  return muted.length > 0
    ? { edl: { ...edl, audio }, did: 'The recording is heard again from beginning to end' }
    : { edl, did: 'Nothing was muted' };
}

export function musicFromPick(edl: EDL, pick: MusicPick): Edited {
  const { music, did } = pickedMusic(pick, isSpoken(edl));
  return music ? { edl: { ...edl, audio: { ...edl.audio, music } }, did } : { edl, did, isMissing: true };
}
