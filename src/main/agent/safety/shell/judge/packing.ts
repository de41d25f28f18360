// What comes out of an archive, and how `tar` is told to pack.
import { existsSync } from 'node:fs';
import { basename, dirname, join } from 'node:path';
import { namesInTar } from '../../../../core/archive/read-tar.ts';
import { namesInZip } from '../../../../core/archive/read-zip.ts';
import { placeOf } from '../../place-names.ts';
import { type Call, plainWord, type Word } from '../words.ts';

/** Notes what unpacking writes: one file of each kind in each folder, since an archive can hold thousands, and one that is there already, if any. */
export function unpacks({ acts, name, via = name }: Call, archive: string, folder: string): void {
  const files = (namesInZip(archive) ?? namesInTar(archive) ?? []).filter((each) => !/[\\/]$/.test(each));
  if (files.length === 0)
    acts.note({ kind: 'does', text: 'unpack {path}', values: { path: placeOf(archive) } });
  const examples = new Map<string, string>();
  for (const file of files.map((each) => join(folder, each))) {
    const kind = join(dirname(file), basename(file).replace(/^[^.]+(?=\.)/, '*'));
    if (!examples.has(kind) || existsSync(file)) examples.set(kind, file);
  }
  for (const path of examples.values()) acts.unpack(path, archive, via);
}

/** Its first word is made of letters also without a dash, and what it packs lies below the folder that "-C" names. */
export function tarCall({ words }: Call): Pick<Call, 'name' | 'words'> | null {
  const rest = words.filter(({ text }) => text !== '--overwrite');
  const at = rest.findIndex(({ text }) => text === '-C');
  const [, folder = plainWord('.')] = at < 0 ? [] : rest.splice(at, 2);
  let letters = rest.shift()?.text.replace(/^-/, '') ?? '';
  while (!letters.endsWith('f') && /^-[acfvxz]+$/.test(rest[0]?.text ?? ''))
    letters += rest.shift()?.text.slice(1);
  const [archive, ...places] = rest;
  if (!/^[acvxz]*[cx][acvxz]*f$/.test(letters) || !archive || places.some(({ text }) => text.startsWith('-')))
    return null;
  if (letters.includes('x')) return places.length === 0 ? { name: 'tar-x', words: [archive, folder] } : null;
  const below = (word: Word) =>
    /^(?:[\\/~]|[a-z]:)/i.test(word.text) ? word : { ...word, text: `${folder.text}/${word.text}` };
  return { name: 'tar-c', words: [archive, ...places.map(below)] };
}
