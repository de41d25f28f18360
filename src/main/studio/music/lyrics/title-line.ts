// Reads a song's name off the title of a search result, such as "The Waves - Blue River Lyrics | Genius".
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { namedTexts } from '../match.ts';

const MAX_LINE_CHARS = 120;

const SITE_TAG =
  /\s*[|–—-]\s*(?:genius|azlyrics|lyrics\.com|musixmatch|songfacts|lyricfind|song ?meanings|youtube|spotify|apple music|soundcloud|shazam|wikipedia)\b.*$/i;
/** "(Official Music Video)" */
const REMARKS = /\s*[([](?:official|lyrics?|with lyrics|audio|video|hd|4k)\b[^)\]]*[)\]]/gi;
/** "Song and lyrics" in "Hello - song and lyrics by Adele". */
const BEFORE_BY = /(?:\s[-–—])?\s(?:song(?: and lyrics)?|lyrics)(?=\sby\s)/i;
const LYRICS_OF = /^(?:lyrics (?:for|to|of)|كلمات(?: [أا]غني[ةه])?)\s/i;
const LAST_WORD_LYRICS = /\s+lyrics$/i;
const PARTED = /^(.{2,60}?)\s[-–—]\s(.{2,60})$/;
/** The last "by" counts: "Stand by Me by Ben E. King". */
const TITLE_BY = /^(.{2,60})\sby\s(.{2,60})$/i;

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
  const result = line.replace(SITE_TAG, '').replace(REMARKS, '').replace(BEFORE_BY, '').trim();
  const name = result.replace(LYRICS_OF, '').replace(LAST_WORD_LYRICS, '').trim();
  const [, first, second = ''] = PARTED.exec(name) ?? [];
  if (first && !/lyrics/i.test(second)) {
    const isTitleFirst = LYRICS_OF.test(result) || LAST_WORD_LYRICS.test(first);
    return isTitleFirst ? titleLine(first.replace(LAST_WORD_LYRICS, ''), second) : titleLine(second, first);
  }
  const [, title, artist] = TITLE_BY.exec(name) ?? [];
  return titleLine(title, artist);
}

export function nameFromLinks(names: readonly string[]): TitleLine | null {
  for (const name of names) {
    const line = readTitleLine(name);
    if (line) return line;
  }
  return null;
}
