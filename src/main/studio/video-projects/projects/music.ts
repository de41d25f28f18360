// The music of a video: what the sound library chose, and whether a request asks for any.
import { extname, parse } from 'node:path';
import { clamp, roundTo } from '../../../../shared/basics/numbers.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { isFiniteNumber } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, withTimeout } from '../../../../shared/basics/time.ts';
import type { FootageMusic } from '../../../../shared/video/footage/edl.ts';
import type { Storyboard } from '../../../../shared/video/storyboard.ts';
import type { Timeline } from '../../../../shared/video/timeline.ts';
import { logger } from '../../../core/log/logger.ts';
import { firstText } from '../../video/storyboard/leaves.ts';
import { timelineSeconds } from '../../video/timing/fit-timeline.ts';
import { keptMusic, type MusicLimits, type MusicPick, pickVideoMusic } from '../slots.ts';

const log = logger('video');

/** Music that is chosen by its sound comes with these levels too. */
export const usualMusicDb = (isSpoken: boolean) => (isSpoken ? -20 : -8);
const PICK_MS = MINUTE_MS;
const LONGEST_CREDIT = 160;
const LONGEST_TITLE = 120;

export const musicLevel = (db: number) => clamp(db, -40, 0);

export interface PickedMusic {
  /** Null when there is none that fits. */
  music: FootageMusic | null;
  did: string;
}

const SONG_FILES = new Set(['.mp3', '.m4a', '.aac', '.wav', '.flac', '.ogg', '.opus']);
export const isSong = (path: string) => SONG_FILES.has(extname(path).toLowerCase());

/** A song that the user gave. */
export function ownMusic(path: string, isSpoken: boolean): FootageMusic {
  return {
    path,
    gainDb: usualMusicDb(isSpoken),
    duck: true,
    title: parse(path).name.slice(0, LONGEST_TITLE),
  };
}

export function pickedMusic(pick: MusicPick, isSpoken: boolean): PickedMusic {
  if (!pick.ok || !pick.path) {
    const message = pick.ok ? '' : pick.message;
    const did = message
      ? `No music: ${message.replace(/\.$/, '')}`
      : 'Found no music that fits, so there is none';
    return { music: null, did };
  }
  const { gainDb, startSec = 0, license, title, why = [] } = pick;
  const credit = license === 'own' ? '' : (pick.attribution ?? '').trim().slice(0, LONGEST_CREDIT);
  const music: FootageMusic = {
    path: pick.path,
    gainDb: musicLevel(isFiniteNumber(gainDb) ? gainDb : usualMusicDb(isSpoken)),
    duck: true,
    ...(isFiniteNumber(startSec) && startSec > 0 && { startSec }),
    ...(credit && { credit }),
    ...(title && { title: title.slice(0, LONGEST_TITLE) }),
  };
  const reason = why[0] ? ` (${why[0]})` : '';
  const licence = license && license !== 'own' ? `. Its licence is ${license}` : '';
  const terms = credit ? `${licence}, with this credit: ${credit}` : licence;
  const level = isSpoken ? ', quieter while someone talks' : '';
  return { music, did: `Chose music: ${title || 'a track'}${reason}${level}${terms}` };
}

const WORDS_BETWEEN = String.raw`(?:[\p{L}-]+\s+){0,3}?`;
const ASKED = new RegExp(
  [
    String.raw`\b(?:with|add|put|include|and|some)\s+${WORDS_BETWEEN}(?:music|soundtrack)\b(?=\s*(?:$|[.,;!?]|(?:and|to|under|behind|in|on|please|that)\b))`,
    String.raw`\bbackground music\b`,
    String.raw`(?:مع|ضع|ضيف|أضف|اضف|حط|و)\s*(?:بعض\s+)?(?:ال)?موسيق[ىي]|بموسيق[ىي]`,
  ].join('|'),
  'iu',
);
const REFUSED =
  /\b(?:no|without|remove|delete|mute)\s+(?:the\s+|any\s+)?(?:background\s+)?music\b|(?:بدون|بلا|من غير|شيل|احذف)\s+(?:ال)?موسيق[ىي]/iu;

/** True or false where the words say it. */
export function musicWish(words: string): boolean | undefined {
  if (REFUSED.test(words)) return false;
  return ASKED.test(words) || undefined;
}

/** A video that is saved speaks for its music, and nobody waits for that. */
export function noteKeptMusic(path?: string): void {
  const noting = path && keptMusic.current?.(path);
  if (noting)
    noting.catch((error: unknown) => log.warn(`the choice of music was not kept: ${errorMessage(error)}`));
}

/** "0 s Thank you, 4.2 s Raised together": so that a moment can be named by its second. */
function beginningsOf(scenes: Storyboard['scenes'], { scenes: laid, fps }: Timeline): string {
  const texts = new Map(scenes.map((scene) => [scene.id, firstText(scene)]));
  return laid.map(({ id, start }) => `${roundTo(start / fps, 1)} s ${texts.get(id)}`).join(', ');
}

/** Chooses for a planned video. Without music that fits, its sentence says why. */
export async function chooseVideoMusic(
  storyboard: Storyboard,
  timeline: Timeline,
  request: string,
  limits: MusicLimits = {},
): Promise<PickedMusic> {
  const { meta, scenes } = storyboard;
  const choose = pickVideoMusic.current;
  const seconds = timelineSeconds(timeline);
  const spoken = timeline.scenes.reduce((total, { vo }) => total + (vo?.durSec ?? 0), 0);
  const video = {
    request: `${request} ${meta.title}`,
    transcript: scenes
      .map(({ vo = '' }) => vo)
      .join(' ')
      .trim(),
    scenes: beginningsOf(scenes, timeline),
    durationSec: seconds,
    cuts: timeline.scenes.slice(1).map(({ start }) => start / timeline.fps),
    speechFrac: seconds > 0 ? spoken / seconds : 0,
  };
  const picking = choose
    ? withTimeout(choose(video, limits), PICK_MS, 'choosing music took too long')
    : Promise.resolve<MusicPick>({ ok: false, message: 'there is no sound library to choose from' });
  const pick = await picking.catch((error: unknown): MusicPick => ({
    ok: false,
    message: errorMessage(error),
  }));
  const { music, did } = pickedMusic(pick, spoken > 0);
  if (!music) return { music, did: `${did}. Tell the user` };
  if (spoken === 0) music.louderDb = music.gainDb - usualMusicDb(false);
  return { music, did: music.credit ? `${did}. The user is told to write that below the video` : did };
}
