// What the user is told of a song that was named, and of its playing.
import type { SongMatch } from '../match.ts';
import type { PlayResult } from './play-song.ts';
import { playerLabel } from './players.ts';

export type PlayIntent = 'play' | 'dont-play';

type Named = Pick<SongMatch, 'title' | 'artist'>;

/** What was said goes before the setting. */
export function shouldPlayAfterNaming(autoPlay: boolean, intent?: PlayIntent | null): boolean {
  return intent ? intent === 'play' : autoPlay;
}

/** A player's own song plays already. */
export function pauseBeforePlaying({ source }: SongMatch): boolean {
  return source !== 'session';
}

export function resumeAfterFailedPlay(
  paused: readonly string[],
  started: boolean,
  playingNow: boolean,
): boolean {
  return paused.length > 0 && !started && !playingNow;
}

function songLabel({ title, artist }: Named): string {
  const performer = artist?.trim();
  return title.trim() + (performer ? ` by ${performer}` : '');
}

export function announceSong(match: SongMatch): string {
  const openings: Partial<Record<SongMatch['source'], string>> = {
    lyrics: 'This sounds like',
    vibe: 'This might be',
  };
  return `${openings[match.source] ?? 'This is'} ${songLabel(match)}`;
}

function nowPlayingLine({ title }: Named, player = 'spotify'): string {
  return `Now playing ${title.trim()} on ${playerLabel(player)}`;
}

export function afterPlayLine(
  match: SongMatch,
  { via, started, message }: Pick<PlayResult, 'via' | 'started' | 'message'>,
  player?: string,
): string {
  const announcement = announceSong(match);
  if (via === 'already-playing') return `${announcement} — it is already playing`;
  return started ? `${announcement}. ${nowPlayingLine(match, player)}` : `${announcement} — ${message}`;
}
