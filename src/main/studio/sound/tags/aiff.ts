import { ascii, fieldText, uint32be } from './bytes.ts';
import { parseId3 } from './id3.ts';
import { setTag, type SoundTags, type TagField } from './sound-tags.ts';

const MOST_CHUNKS = 256;

const FIELDS = new Map<string, TagField>([
  ['NAME', 'title'],
  ['AUTH', 'artist'],
  ['ANNO', 'comment'],
]);

export function parseAiff(bytes: Buffer, tags: SoundTags): void {
  if (ascii(bytes, 0, 4) !== 'FORM' || !['AIFF', 'AIFC'].includes(ascii(bytes, 8, 12))) return;
  let at = 12;
  for (let chunk = 0; chunk < MOST_CHUNKS && at + 8 <= bytes.length; chunk++) {
    const id = ascii(bytes, at, at + 4);
    const size = uint32be(bytes, at + 4);
    const data = bytes.subarray(at + 8, at + 8 + size);
    const field = FIELDS.get(id);
    if (field) setTag(tags, field, fieldText(data));
    else if (id.toUpperCase() === 'ID3 ') parseId3(data, tags);
    at += 8 + size + (size % 2);
  }
}
