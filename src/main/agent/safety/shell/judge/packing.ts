// What a command packs into an archive, or unpacks from one, told from the words that its program is given.
import { existsSync } from 'node:fs';
import { basename, dirname, join, resolve } from 'node:path';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { namesInTar } from '../../../../core/archive/read-tar.ts';
import { namesInZip } from '../../../../core/archive/read-zip.ts';
import { placeOf } from '../../place-names.ts';
import type { Acts } from '../acts.ts';
import { isElsewhere, maySearch, withHome } from '../places.ts';
import type { Place, Word } from '../words.ts';

export interface Packing {
  archive: string;
  unpacks: boolean;
  /** What goes in, or the one folder that it all comes out into. */
  places: string[];
}

/** One argument, which is several texts when it is a list. */
type PackingWord = readonly string[];

interface Words {
  named: Map<string, PackingWord>;
  others: PackingWord[];
}

/** Null with a switch that is not known: it may write elsewhere, or delete what it has packed. */
function sortWords(words: readonly PackingWord[], switches: RegExp, takeValue: RegExp): Words | null {
  const sorted: Words = { named: new Map(), others: [] };
  const left = words.values();
  for (const word of left) {
    const [text = ''] = word;
    if (!text.startsWith('-')) sorted.others.push(word);
    else if (takeValue.test(text)) sorted.named.set(text, left.next().value ?? []);
    else if (switches.test(text)) sorted.named.set(text, []);
    else return null;
  }
  return sorted;
}

const CMDLETS = wordSet('compress-archive expand-archive');

function cmdlet(name: string, words: readonly PackingWord[]): Packing | null {
  const lower = words.map((word) => (word[0]?.startsWith('-') ? [word[0].toLowerCase()] : word));
  const sorted = sortWords(
    lower,
    /^-(?:force|update)$/,
    /^-(?:path|literalpath|destinationpath|compressionlevel)$/,
  );
  if (!sorted) return null;
  const { named, others } = sorted;
  const from = named.get('-literalpath') ?? named.get('-path') ?? others.shift() ?? [];
  const to = named.get('-destinationpath') ?? others.shift();
  if (others.length > 0) return null;
  return name === 'compress-archive' ? packs(to, from) : unpacks(from, to);
}

/** What has another ending gets one, and so another name. */
function packs(archive: PackingWord = [], places: readonly string[]): Packing | null {
  const [path = ''] = archive;
  return /\.(?:zip|tar|t?gz)$/i.test(path) ? { archive: path, unpacks: false, places: [...places] } : null;
}

function unpacks([archive = '', ...more]: PackingWord, [folder]: PackingWord = []): Packing | null {
  if (!archive || more.length > 0) return null;
  return { archive, unpacks: true, places: [folder ?? archive.replace(/^.*[\\/]|\.zip$/gi, '')] };
}

/** These only say how it packs. "-m" would delete what went in. */
const ZIP_SWITCHES = /^-[rqjvXD\d]+$/;

function zip(words: readonly PackingWord[]): Packing | null {
  const [archive, ...places] = sortWords(words, ZIP_SWITCHES, /^$/)?.others ?? [];
  return packs(archive, places.flat());
}

function unzip(words: readonly PackingWord[]): Packing | null {
  const { named, others = [] } = sortWords(words, /^-[qno]+$/, /^-d$/) ?? {};
  const [archive, ...only] = others;
  return archive && only.length === 0 ? unpacks(archive, named?.get('-d') ?? ['.']) : null;
}

/** Its first word is made of letters also without a dash, and the archive follows the "f". */
function tar([first = [], ...rest]: readonly PackingWord[]): Packing | null {
  const words = [[first[0]?.replace(/^-?/, '-') ?? ''], ...rest];
  const { named, others } = sortWords(words, /^-[acvxz]+$/, /^-(?:[acvxz]*f|C)$/) ?? {};
  if (!named || !others) return null;
  const folder = named.get('-C')?.[0] ?? '.';
  const letters = [...named.keys()].filter((name) => name !== '-C').join('');
  const archive = [...named].find(([name]) => name.endsWith('f'))?.[1] ?? [];
  if (letters.includes('x')) return others.length === 0 ? unpacks(archive, [folder]) : null;
  const isBelow = (place: string) => !/^(?:[\\/~$%]|[a-z]:)/i.test(place);
  return packs(
    archive,
    others.flat().map((place) => (isBelow(place) ? `${folder}/${place}` : place)),
  );
}

const PROGRAMS = new Map([
  ['tar', tar],
  ['zip', zip],
  ['unzip', unzip],
]);

/** Null for a command that does anything else, or of which that cannot be told. */
export function packingOf(name: string, words: readonly Word[]): Packing | null {
  const given = words.map(({ text, list }) => list?.map((each) => each.text) ?? [text]);
  return CMDLETS.has(name) ? cmdlet(name, given) : (PROGRAMS.get(name)?.(given) ?? null);
}

/** What a method of .NET's ZipFile does, whose first two words are places. */
export function packingCall(method: string, [first = '', second = '']: readonly string[]): Packing | null {
  if (method === 'createfromdirectory') return packs([second], [first]);
  return method === 'extracttodirectory' && second ? unpacks([first], [second]) : null;
}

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
