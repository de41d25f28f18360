// Whether a few lines of Python only read files that may be shown, count and print. They are held to a short list of what they
// may use, and whatever else stands there asks.
import { readdirSync } from 'node:fs';
import { orElse } from '../../../../../shared/basics/attempt.ts';
import { splitWords } from '../../../../../shared/text/strings.ts';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { mayLookAt } from '../places.ts';
import { type Place, plainWord } from '../words.ts';

/** As it stands, where nothing in it could mean another letter. */
const inQuotes = (quote: string) => String.raw`${quote}((?:[^${quote}\\\n]|\\[nt\\])*)${quote}(?!["'])`;
const RAW = String.raw`r(?:"((?:[^"\\\n]|\\(?!["\n]))*)"|'((?:[^'\\\n]|\\(?!['\n]))*)')(?!["'])`;
const TOKEN = new RegExp(
  String.raw`[ \t]*(?:${RAW}|([bf]?)(?:${inQuotes('"')}|${inQuotes("'")})|([A-Za-z_]\w*(?![\w"'])|\d[\d.]*(?!\w)|[()[\]{},:.+\-*/%=<>!|&])|([;\n]|$))`,
  'y',
);
const WORDS = wordSet(`
  for in if else elif not and or is None True False lambda try except pass with as print len sum min max sorted reversed range
  enumerate zip round abs int float str list dict set tuple bool any all chr ord divmod pow hex bin`);
/** A module is only used by these names, which change nothing whatever they are given. */
const OF_MODULES = new Set(
  Object.entries({
    calendar: 'month calendar monthrange isleap',
    collections: 'Counter',
    csv: 'reader DictReader',
    datetime: 'date datetime timedelta',
    json: 'load loads dumps',
    math: 'sqrt pi e ceil floor log log10 sin cos tan pow prod gcd factorial',
    sys: 'stdin version',
    ...Object.fromEntries(
      splitWords('openpyxl pandas pypdf docx pptx numpy PIL matplotlib requests').map((name) => [
        name,
        '__version__',
      ]),
    ),
  }).flatMap(([module, names]) => splitWords(names).map((name) => `${module}.${name}`)),
);
const MODULES = new Set([...OF_MODULES].map((name) => name.replace(/\..*/, '')));
/** What a text, a list, a table or a date can be asked for. */
const MEMBERS = wordSet(`
  split join strip lstrip rstrip lower upper title replace startswith endswith count index find isdigit splitlines zfill ljust
  rjust items keys values get append extend sort most_common read readlines strftime isoformat weekday days total_seconds
  today now year month day active worksheets sheetnames iter_rows rows columns cell value coordinate max_row max_column head tail
  describe shape dtypes mean sum min max groupby value_counts sort_values unique nunique`);

/** They read the one file that stands there. */
const OPENS =
  /\b(?:open|openpyxl \. load_workbook|pandas \. read_(?:csv|excel)) \( '(\d+)(?: , '(\d+))?(?: , (?:encoding|newline|data_only|read_only|sheet_name|sep) = (?:'?\d+|True|False|None))* \)/g;

/** The braces of such a text are calculated. */
const WITH_BRACES = /^(?:[^{}]|\{\{|\}\}|\{[^{}]*\})*$/;

/** With one blank between all that stands there, and each text as its number. Null where something else stands there. */
function flattened(program: string, texts: string[]): string | null {
  const token = new RegExp(TOKEN);
  let code = '; ';
  while (token.lastIndex < program.length) {
    const [found, raw, otherRaw, kind, one, other, name] = token.exec(program) ?? [];
    const text = raw ?? otherRaw ?? (one ?? other)?.replaceAll('\\\\', '\\');
    if (found === undefined || (kind === 'f' && !WITH_BRACES.test(text ?? ''))) return null;
    code += `${text === undefined ? (name ?? ';') : `'${texts.push(text) - 1}`} `;
    for (const [, inner] of kind === 'f' ? (text ?? '').matchAll(/\{\{|\}\}|\{([^{}]*)\}/g) : [])
      code += inner === undefined ? '' : (flattened(inner.replace(/:[^:()[\]]*$/, ''), texts) ?? '`');
  }
  return `${code}; `;
}

/** A module that lies in the folder would run in the place of any other. */
const holdsModules = (folder: string) =>
  orElse(() => readdirSync(folder), ['.py']).some(
    (name) => /\.(?:py[cd]?|so)$/i.test(name) || MODULES.has(name),
  );

export function pythonReads(program: string, place: Place): boolean {
  const texts: string[] = [];
  const imported = new Set<string>();
  const own = new Set<string>();
  const isOpened = (path: string, mode = '') =>
    mayLookAt(plainWord(texts[Number(path)] ?? ''), place) &&
    /^r?b?$/.test(mode && (texts[Number(mode)] ?? 'w'));
  const aliases = new Map<string, string>();
  const rest = flattened(program, texts)
    ?.replace(/(?<=; )import (\w+) as (\w+) (?=;)/g, (_, module: string, alias: string) => {
      aliases.set(alias, module);
      return `import ${module} `;
    })
    .replace(/(?<=; )(?:from (\w+) )?import (\w+(?: , \w+)*) (?=;)/g, (_, from: string, names: string) => {
      for (const name of names.split(' , ')) imported.add(from ? `${from}.${name}` : name);
      if (from) for (const name of names.split(' , ')) own.add(name);
      return '';
    })
    .replace(/(?<!\. )\b(\w+)(?= \. )/g, (name) => aliases.get(name) ?? name)
    .replace(OPENS, (call, path: string, mode?: string) => (isOpened(path, mode) ? "'0" : call))
    .replace(/(?<!\. )\b(\w+) \. (\w+)/g, (member, module: string, name: string) =>
      imported.has(module) && OF_MODULES.has(`${module}.${name}`) ? "'0" : member,
    )
    .replace(/ \. (\w+)/g, (member, name: string) => (MEMBERS.has(name) ? '' : member));
  if (!rest || / \. /.test(rest) || ![...imported].every((name) => MODULES.has(name) || OF_MODULES.has(name)))
    return false;
  for (const [, name, names = name] of rest.matchAll(
    /(?<=[;:(,] )(\w+) = (?!=)|\b(?:for|lambda|as) ([\w ,()]+?) (?:in|:) /g,
  ))
    for (const each of names?.match(/[a-z_]\w*/gi) ?? []) own.add(each);
  const isKnown = (name: string) => WORDS.has(name) !== own.has(name);
  return (
    (imported.size === 0 || !holdsModules(place.folder)) &&
    (rest.match(/(?<!')\b[A-Za-z_]\w*/g) ?? []).every(isKnown)
  );
}
