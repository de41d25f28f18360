// Reads a song's name off the title of a search result, such as "The Waves - Blue River Lyrics | Genius".
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { namedTexts } from '../match.ts';

const MAX_LINE_CHARS = 120;

const SITE_TAG =
  /\s*[|–—-]\s*(?:genius|azlyrics|lyrics\.com|musixmatch|songfacts|lyricfind|song ?meanings)\b.*$/i;
const LAST_WORD_LYRICS = /\s+lyrics$/i;
const ARTIST_FIRST = /^(.{2,60}?)\s[-–—]\s(.{2,60})$/;
const TITLE_FIRST = /^(.{2,60}?)\sby\s(.{2,60})$/i;

interface TitleLine {
  title: string;
  artist?: string;
}

function titleLine(title = '', artist = ''): TitleLine | null {
  return title.trim() ? { title: title.trim(), ...namedTexts({ artist }) } : null;
}

export function readTitleLine(text: string): TitleLine | null {
  const line = collapseSpaces(text).replace(/^[-•*\s]+/, '');
  if (!line || line.length > MAX_LINE_CHARS) return null;
  const name = line.replace(SITE_TAG, '').trim().replace(LAST_WORD_LYRICS, '').trim();
  const [, artist, title = ''] = ARTIST_FIRST.exec(name) ?? [];
  if (artist && !/lyrics/i.test(title)) return titleLine(title, artist);
  const [, spokenTitle, performer] = TITLE_FIRST.exec(name) ?? [];
  return titleLine(spokenTitle, performer);
}

export function nameFromLinks(names: readonly string[]): TitleLine | null {
  for (const name of names) {
    const line = readTitleLine(name);
    if (line) return line;
  }
  return null;
}
