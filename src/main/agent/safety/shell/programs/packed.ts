// What packing and unpacking change.
import { existsSync } from 'node:fs';
import { basename, dirname, join, resolve } from 'node:path';
import { namesInTar } from '../../../../core/archive/read-tar.ts';
import { namesInZip } from '../../../../core/archive/read-zip.ts';
import { placeOf } from '../../place-names.ts';
import type { Acts } from '../acts.ts';
import type { Packing } from './packing.ts';
import { isElsewhere, maySearch, withHome } from '../places.ts';
import type { Place } from '../words.ts';

export function notePacking(
  { archive, unpacks, places }: Packing,
  place: Place,
  acts: Acts,
  via: string,
): void {
  const whole = (path: string) => resolve(place.folder, withHome(path.replace(/[\\/]\*$/, '')));
  const from = whole(archive);
  const known = places.map(whole);
  if (
    [archive, ...places].some(
      (path) => !path || isElsewhere(path) || /[*?]/.test(path.replace(/[\\/]\*$/, '')),
    )
  )
    return acts.untold('write', via);
  // Out of an archive, what lies in it could be read under any name.
  if (!unpacks && !maySearch({ folders: known, names: [] }, place)) acts.unknown(via);
  if (!unpacks) return acts.join(known, from, via);
  const names = namesInZip(from) ?? namesInTar(from) ?? [];
  const files = names.filter((name) => !/[\\/]$/.test(name));
  if (files.length === 0) acts.note({ kind: 'does', text: 'unpack {path}', values: { path: placeOf(from) } });
  for (const folder of known)
    for (const path of examplesOf(files.map((name) => join(folder, name)))) acts.unpack(path, from, via);
}

/** One of each kind in each folder, since an archive can hold thousands: one that is there already, if any. */
function examplesOf(files: readonly string[]): string[] {
  const examples = new Map<string, string>();
  for (const file of files) {
    const kind = join(dirname(file), basename(file).replace(/^[^.]+(?=\.)/, '*'));
    if (!examples.has(kind) || existsSync(file)) examples.set(kind, file);
  }
  return [...examples.values()];
}
