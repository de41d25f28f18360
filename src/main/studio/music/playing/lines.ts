// What the user is told of a song that was named, and of its playing.
import { type Said, said } from '../../../../shared/language/said.ts';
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

function songLabel({ title, artist }: Named): string | Said {
  const performer = artist?.trim();
  return performer ? said('{title} by {artist}', { title: title.trim(), artist: performer }) : title.trim();
}

export function announceSong(match: SongMatch): Said {
  const song = songLabel(match);
  if (match.source === 'lyrics') return said('This sounds like {song}', { song });
  return match.source === 'vibe' ? said('This might be {song}', { song }) : said('This is {song}', { song });
}

export function puttingOnLine(match: SongMatch): Said {
  return said('{announcement} — putting it on', { announcement: announceSong(match) });
}

export function afterPlayLine(
  match: SongMatch,
  { via, started, message }: Pick<PlayResult, 'via' | 'started' | 'message'>,
  player = 'spotify',
): Said {
  const announcement = announceSong(match);
  if (via === 'already-playing') return said('{announcement} — it is already playing', { announcement });
  return started
    ? said('{announcement}. Now playing {title} on {player}', {
        announcement,
        title: match.title.trim(),
        player: playerLabel(player),
      })
    : said('{announcement} — {outcome}', { announcement, outcome: message });
}
