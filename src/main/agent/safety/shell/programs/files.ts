// The programs that change files, by what they do with the ones that they are given. An option that is not listed here
// could make them do anything else, and what cannot be told asks.
import { splitWords } from '../../../../../shared/text/strings.ts';
import { type Given, type GivenOption, optionTable, takeApart } from './options.ts';
import { mayLookAt, newScratch } from '../places.ts';
import { filesOfPictures } from './reading.ts';
import { plainWord, type Word } from '../words.ts';
import { type Call, pathsOf, withPaths } from './call.ts';
import { sedOnlyEdits } from './sed.ts';

type OptionTable = ReturnType<typeof optionTable>;

interface FileProgram {
  options: OptionTable;
  does(call: Call, given: Given): void;
}

const has = ({ options }: Given, names: RegExp) => options.some(({ name }) => names.test(name));
const valueOf = ({ options }: Given, names: RegExp) =>
  options.findLast(({ name, value }: GivenOption) => names.test(name) && value)?.value;

/** `cp a b folder` and `cp -t folder a b`. */
function transfer(call: Call, given: Given, act: 'copy' | 'move'): void {
  const named = valueOf(given, /^(?:-t|--target-directory)$/);
  const sources = named ? given.operands : given.operands.slice(0, -1);
  const target = named ?? given.operands.at(-1);
  const via = call.via ?? call.name;
  const action = act === 'copy' ? 'write' : 'move';
  const last = given.options.findLast(({ name }) => /^(?:-[nfi]|--no-clobber|--force)$/.test(name))?.name;
  const [to, ...more] = (target && sources.length > 0 && pathsOf(target, call.place)) || [];
  if (!to || more.length > 0) return call.acts.untold(action, via);
  // "folder/." is what lies in it, which may replace what is there.
  const asContent = sources.some(({ text }) => /(?:^|\/)\.{1,2}\/*$/.test(text));
  withPaths(call, sources, { via, action }, (paths) =>
    call.acts[act](paths, to, {
      via,
      keeps: !asContent && (last === '-n' || last === '--no-clobber'),
      asContent,
    }),
  );
}

function deletes(call: Call, { operands }: Given): void {
  const via = call.via ?? call.name;
  // By the time that it runs a pattern may fit more, and none of that comes back.
  if (operands.some(({ matched }) => matched)) return call.acts.untold('delete', via);
  withPaths(call, operands, { via, action: 'delete' }, (paths) => {
    for (const path of paths) call.acts.delete(path, via);
  });
}

function makesFolders(call: Call, { operands }: Given): void {
  withPaths(call, operands, { via: call.name, action: 'write' }, (paths) => {
    for (const path of paths) call.acts.folder(path);
  });
}

/** Something new in the system's own folder for such things, which nothing else has yet. */
function makesScratch(call: Call, given: Given): void {
  if (given.operands.length > 0) return call.acts.unknown(call.name);
  call.acts[has(given, /^-d$|^--directory$/) ? 'folder' : 'create'](newScratch(), call.name);
}

/** Only its date changes when a file is there. */
function touches(call: Call, given: Given): void {
  withPaths(call, given.operands, { via: call.name, action: 'write' }, (paths) => {
    for (const path of paths) if (!has(given, /^-c$|^--no-create$/)) call.acts.create(path, call.name);
  });
}

function writes(call: Call, given: Given): void {
  const edits = has(given, /^-a$|^--append$/);
  if (given.operands.length === 0) return;
  withPaths(call, given.operands, { via: call.name, action: 'write' }, (paths) => {
    for (const path of paths) call.acts.write(path, call.name, { edits });
  });
}

function links(call: Call, given: Given): void {
  const [from, to = plainWord('.')] = given.operands;
  if (!from || given.operands.length > 2) return call.acts.unknown(call.name);
  transfer(call, { ...given, operands: [from, to] }, 'copy');
}

/** `gzip a` leaves a.gz in its place. */
function packsInPlace(ending: string, unpacks: boolean) {
  return (call: Call, given: Given): void => {
    withPaths(call, given.operands, { via: call.name, action: 'move' }, (paths) => {
      for (const path of paths) {
        const isPacked = path.endsWith(ending);
        const undoes = unpacks || has(given, /^-d$|^--decompress$/);
        if (undoes && !isPacked) return call.acts.unknown(call.name);
        const to = undoes ? path.slice(0, -ending.length) : path + ending;
        call.acts[has(given, /^-k$|^--keep$/) ? 'copy' : 'move']([path], to, { via: call.name });
      }
    });
  };
}

/** `sort -o f`: it reads the others. */
function sorts(call: Call, given: Given): void {
  const to = valueOf(given, /^-o$|^--output$/);
  if (!to || !given.operands.every((word) => mayLookAt(word, call.place)))
    return call.acts.unknown(call.name);
  writes(call, { ...given, operands: [to] });
}

const SORTS =
  optionTable(`-bdfghinMruRsVz -k= -t= -o= --key= --field-separator= --reverse --unique --numeric-sort
  --version-sort --human-numeric-sort --ignore-case --output=`);
const PACKS_IN_PLACE = optionTable('-dkfqv123456789 --keep --decompress --force --best --fast');

const rows = (names: string, options: string, does: FileProgram['does']) =>
  splitWords(names).map((name) => [name, { options: optionTable(options), does }] as const);

const PROGRAMS: ReadonlyMap<string, FileProgram> = new Map([
  ...rows(
    'cp',
    `-adfinpruvRLHPx -t= --archive --recursive --force --no-clobber --interactive --verbose --update --dereference
    --preserve --target-directory=`,
    (call, given) => transfer(call, given, 'copy'),
  ),
  ...rows(
    'mv',
    `-finuv -t= --force --no-clobber --interactive --verbose --update --target-directory=`,
    (call, given) => transfer(call, given, 'move'),
  ),
  ...rows('rm', '-dfiIrRv --force --recursive --verbose --dir --interactive --one-file-system', deletes),
  ...rows('unlink', '', deletes),
  ...rows('rmdir', '-pv --parents --verbose --ignore-fail-on-non-empty', deletes),
  ...rows('shred', '-fuvzx -n= --remove --zero --verbose --force --iterations=', deletes),
  ...rows('mkdir', '-pv --parents --verbose', makesFolders),
  ...rows('mktemp', '-d --directory', makesScratch),
  ...rows('touch', '-acmh -d= -t= --date= --no-create --time=', touches),
  ...rows('tee', '-ai --append', writes),
  ...rows('truncate', '-c -s= --size= --no-create', writes),
  ...rows('ln', '-sfvri --symbolic --force --relative --verbose --interactive', links),
  ...rows('gzip', '-dkfqv123456789 --keep --decompress --force --best --fast', packsInPlace('.gz', false)),
  ...rows('gunzip', '-kfqv --keep --force', packsInPlace('.gz', true)),
  ['bzip2', { options: PACKS_IN_PLACE, does: packsInPlace('.bz2', false) }],
  ['xz', { options: PACKS_IN_PLACE, does: packsInPlace('.xz', false) }],
  ['sort', { options: SORTS, does: sorts }],
]);

/** Each picture is changed in its place, unless there is a folder for the new ones. */
function mogrifies(call: Call): void {
  const files = filesOfPictures(call.given, call.place);
  const at = call.given.findIndex(({ text }) => text === '-path');
  const folder = call.given[at + 1];
  const [to] = (at >= 0 && folder && pathsOf(folder, call.place)) || [];
  if (!files || (at >= 0 && !to)) return call.acts.untold('write', call.name);
  withPaths(call, files, { via: call.name, action: 'write' }, (paths) => {
    for (const path of paths) {
      if (to) call.acts.copy([path], to, { via: call.name });
      else call.acts.write(path, call.name);
    }
  });
}

/** `sed -i` changes the files that it is given. With an ending behind the option it keeps the old ones under that. */
function sedEdits(call: Call): void {
  const isInPlace = ({ text }: Word) => /^(?:-i(?:\.\w+)?|--in-place(?:=\.\w+)?|-[nEr]*i)$/.test(text);
  const rest = call.given.filter((word) => !isInPlace(word));
  const given = takeApart(rest, optionTable('-nErsz -e= --quiet --regexp-extended --expression= --posix'));
  const scripts = given?.options.flatMap(({ value }) => value ?? []) ?? [];
  const [script, ...files] =
    scripts.length > 0 ? [undefined, ...(given?.operands ?? [])] : (given?.operands ?? []);
  const all = script ? [script] : scripts;
  const isPlain = all.length > 0 && all.every(({ text, unknown }) => !unknown && sedOnlyEdits(text));
  if (!given || !isPlain || rest.length === call.given.length) return call.acts.unknown(call.name);
  withPaths(call, files as Word[], { via: 'sed -i', action: 'write' }, (paths) => {
    for (const path of paths) call.acts.write(path, 'sed -i', { edits: true });
  });
}

/** False for a program that is none of these. */
export function changesFiles(call: Call): boolean {
  const { name, given, acts } = call;
  if (name === 'sed' || name === 'mogrify') {
    if (name === 'sed') sedEdits(call);
    else mogrifies(call);
    return true;
  }
  const program = PROGRAMS.get(name);
  if (!program) return false;
  const taken = takeApart(given, program.options);
  if (taken) program.does(call, taken);
  // As far as its words tell, so that no file is changed that is off limits.
  else takeAsItReads(call, program);
  const told = given.filter(({ unknown }) => !unknown);
  if (!taken && !takeApart(told, program.options)) acts.unknown(name);
  return true;
}

function takeAsItReads(call: Call, { does }: FileProgram): void {
  const operands = call.given.filter(({ text }) => !text.startsWith('-'));
  does(call, { options: [], operands, files: [] });
}
