// The programs that make a document of another one and find its name themselves.
import { basename, extname } from 'node:path';
import { mayLookAt } from '../may-look.ts';
import { type Call, plainWord } from '../words.ts';
import { transfers } from './effects.ts';

const CONVERTS =
  /^(?=(?:.* )?--convert-to (?<kind>\w+)(?: |$))(?=(?:.* )?--outdir (?<folder>[^ -][^ ]*)|)(?:--headless |--(?:convert-to|outdir) [^ ]+ )*(?<from>[^ -][^ ]*)(?: --(?:convert-to|outdir) [^ ]+)*$/;
const READS_PICTURE = /^(?<from>[^ ]+) (?<to>[^ -][^ ]*)(?: -l [\w+]+)?(?: (?<kind>pdf|txt))?$/;
const FORMS = new Map([
  ['soffice', CONVERTS],
  ['libreoffice', CONVERTS],
  ['tesseract', READS_PICTURE],
]);

/** False for a call that does anything else. */
export function makesDocument(call: Call): boolean {
  const said = call.words.map(({ text }) => text.replaceAll(' ', '\u00a0')).join(' ');
  const {
    from,
    folder = '.',
    kind = 'txt',
    to = `${folder}/${basename(from ?? '', extname(from ?? ''))}`,
  } = FORMS.get(call.name)?.exec(said)?.groups ?? {};
  if (!from || !call.words.every((word) => mayLookAt(word, call.place))) return false;
  const [source, made] = [from, `${to}.${kind}`].map((path) => plainWord(path.replaceAll('\u00a0', ' ')));
  // A dash is what is piped in.
  if (source && made)
    transfers(call, { does: 'join', from: from === '-' ? [] : [source], to: [made], keeps: false });
  return true;
}
