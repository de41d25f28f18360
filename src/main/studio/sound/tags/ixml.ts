// iXML: what recorders and sound libraries write into WAV files.
import { decodeEntities } from '../../../abilities/documents/formats/xml.ts';
import { cleanText, setTag, type SoundTags } from './sound-tags.ts';

function contentText(xml: string): string {
  const text = xml.replace(
    /<!\[CDATA\[([^]*?)\]\]>|<[^>]*>/g,
    (_markup, data: string | undefined) => data ?? ' ',
  );
  return cleanText(decodeEntities(text));
}

/** Searches by position: a pattern over the whole text could take for ever on a damaged one. */
function elementReader(xml: string): (name: string) => string {
  // Only these letters, because the capitals of some others are longer.
  const upper = xml.replace(/[a-z]+/g, (letters) => letters.toUpperCase());
  return (name) => {
    for (let at = upper.indexOf(`<${name}`); at >= 0; at = upper.indexOf(`<${name}`, at + 1)) {
      if (!/[\s>]/.test(upper.charAt(at + name.length + 1))) continue;
      const start = upper.indexOf('>', at) + 1;
      const end = start > 0 ? upper.indexOf(`</${name}>`, start) : -1;
      return end < 0 ? '' : contentText(xml.slice(start, end));
    }
    return '';
  };
}

function categoryIn(element: (name: string) => string): string {
  const catId = element('CATID');
  if (/^[a-z]{2,12}$/i.test(catId)) return catId;
  const category = element('CATEGORY').toUpperCase();
  const subcategory = element('SUBCATEGORY').toUpperCase();
  return element('UCS') || (category && [category, subcategory].filter(Boolean).join('/'));
}

export function parseIxml(xml: string, tags: SoundTags): void {
  const element = elementReader(xml);
  const note = element('NOTE');
  setTag(tags, 'description', element('DESCRIPTION') || note);
  setTag(tags, 'title', element('FXNAME'));
  if (note !== tags.description) setTag(tags, 'comment', note);
  setTag(tags, 'ucs', categoryIn(element));
  for (const name of ['CATEGORY', 'SUBCATEGORY', 'KEYWORDS', 'LIBRARY', 'SOURCE'])
    setTag(tags, 'words', element(name));
  setTag(tags, 'artist', element('DESIGNER'));
  setTag(tags, 'bpm', element('TEMPO') || element('BPM'));
}
