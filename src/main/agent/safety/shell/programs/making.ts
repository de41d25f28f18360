// The programs that make new files of others, which stay as they are: a picture, a film or a document in another form.
import { basename, extname } from 'node:path';
import { splitWords } from '../../../../../shared/text/strings.ts';
import { mayLookAt } from '../places.ts';
import { plainWord, type Word } from '../words.ts';
import { type Call, pathsOf } from './call.ts';
import { type Given, optionTable, takeApart } from './options.ts';
import { filesOfMaker } from './reading.ts';

interface Made {
  from: readonly Word[];
  to: Word;
}

interface Converter {
  options: ReturnType<typeof optionTable>;
  /** Null where it cannot be told. */
  makes(given: Given): Made[] | null;
}

const valueOf = ({ options }: Given, names: RegExp) =>
  options.findLast(({ name }) => names.test(name))?.value;

/** `-o new.pdf old.md`. Without a name for it, it is printed. */
function byOption(given: Given): Made[] {
  const to = valueOf(given, /^(?:-o|--output)$/);
  return to && to.text !== '-' ? [{ from: given.operands, to }] : [];
}

/** `old.heic new.jpg` */
function besideIt({ operands: [from, to, ...more] }: Given): Made[] | null {
  return from && to && more.length === 0 ? [{ from: [from], to }] : null;
}

/** A format that is a file is a script to pandoc. */
function inFormats(given: Given): Made[] | null {
  const formats = given.options.filter(({ name }) => /^(?:-[ftrw]|--(?:from|to|read|write))$/.test(name));
  return formats.every(({ value }) => /^[\w+-]+$/.test(value?.text ?? '')) ? byOption(given) : null;
}

/** `scan.png letter` writes letter.txt. */
function asText({ operands: [from, to, kind = plainWord('txt'), ...more] }: Given): Made[] | null {
  const isTold = from && to && more.length === 0 && /^(?:txt|pdf)$/.test(kind.text);
  return isTold ? [{ from: [from], to: plainWord(`${to.text}.${kind.text}`) }] : null;
}

/** Each file gets one of its name in the folder. */
function inFolder(given: Given): Made[] | null {
  const [kind] = /^\w+/.exec(valueOf(given, /^--convert-to$/)?.text ?? '') ?? [];
  const folder = valueOf(given, /^--outdir$/)?.text ?? '.';
  if (!kind) return null;
  return given.operands.map((from) => {
    const name = basename(from.text.replaceAll('\\', '/'));
    return {
      from: [from],
      to: plainWord(`${folder}/${name.slice(0, -extname(name).length || undefined)}.${kind}`),
    };
  });
}

const rows = (names: string, options: string, makes: Converter['makes']) =>
  splitWords(names).map((name) => [name, { options: optionTable(options), makes }] as const);

const CONVERTERS: ReadonlyMap<string, Converter> = new Map([
  ...rows(
    'pandoc',
    `-sN -f= -t= -r= -w= -o= --from= --to= --read= --write= --output= --standalone --toc --toc-depth=
    --table-of-contents --number-sections --wrap= --columns=`,
    inFormats,
  ),
  ...rows('img2pdf', '-o= -S= --output= --pagesize= --auto-orient', byOption),
  ...rows('cwebp', '-q= -o=', byOption),
  ...rows('rsvg-convert', '-o= -w= -h= -f= -z= --output= --width= --height= --format= --zoom=', byOption),
  ...rows('heif-convert', '-q= --quality=', besideIt),
  ...rows('lame', '-h -b= -V= --preset=', besideIt),
  ...rows('tesseract', '-l= --psm= --oem= --dpi=', asText),
  ...rows('soffice libreoffice', '--headless --norestore --nologo --convert-to= --outdir=', inFolder),
]);

function madeBy({ name, given, place }: Call): Made[] | null {
  const files = filesOfMaker(name, given, place);
  const to = files?.pop();
  if (files && to) return [{ from: files, to }];
  const converter = CONVERTERS.get(name);
  const taken = converter && takeApart(given, converter.options);
  const isReadable = taken?.operands.every((word) => !word.found && mayLookAt(word, place));
  return taken && isReadable ? converter.makes(taken) : null;
}

/** A dash stands for what is piped in, or for what is printed. */
const isPiped = ({ text }: Word) => text === '-';

/** False for a call that does anything else, or of which that cannot be told. */
export function makesFiles(call: Call): boolean {
  const { name, place, acts } = call;
  const made = madeBy(call)?.map(({ from, to }) => ({
    from: from.filter((word) => !isPiped(word)).map((word) => pathsOf(word, place)),
    to: pathsOf(to, place),
  }));
  if (!made) return false;
  for (const { from, to } of made) {
    const [path, ...more] = to ?? [];
    if (!path || more.length > 0 || from.includes(null)) acts.untold('write', name);
    else if (from.length === 0) acts.write(path, name);
    else
      acts.join(
        from.flatMap((paths) => paths ?? []),
        path,
        name,
      );
  }
  return true;
}
