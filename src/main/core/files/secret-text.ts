// Keys and passwords as they look in a text: a file that holds them is known by its content, and what a command prints is
// shown without them.
import { closeSync, openSync, readFileSync, readSync } from 'node:fs';
import { join } from 'node:path';
import { platform } from '../../../platform/current.ts';
import { orElse } from '../../../shared/basics/attempt.ts';
import { lazy } from '../../../shared/basics/lazy.ts';
import { KEY_SHAPES } from '../../../shared/credentials/key-shapes.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';
import { findPart, readArchive } from '../archive/read-zip.ts';
import { statOrNull } from '../store/file-facts.ts';

/** Whoever has one of these has the money, the server or the name that it stands for. */
const PRIVATE_KEYS: readonly RegExp[] = [
  /-----BEGIN (?:[A-Z\d]+ ){0,3}PRIVATE KEY(?: BLOCK)?-----/,
  /^PuTTY-User-Key-File-\d/m,
  // WireGuard
  /^\s*PrivateKey\s*=\s*[\w+/]{43}=/m,
  /\bAGE-SECRET-KEY-1[A-Z\d]{40,}/,
  // OpenVPN, with its key in the same file
  /<(?:key|tls-auth|tls-crypt)>\s*(?:#[^\n]*\s*)*-----BEGIN/,
  // Wallets: the key itself as 64 numbers, or a stored one
  /^\s*\[\s*(?:\d{1,3}\s*,\s*){63}\d{1,3}\s*\]\s*$/,
  /"(?:seed|mnemonic|xprv|private_?key|secret_?key)"\s*:\s*"[^"]{16,}"/i,
  /"ciphertext"\s*:\s*"[\da-f]{32,}"[^]*"kdf"|"kdf"[^]*"ciphertext"\s*:\s*"[\da-f]{32,}"/i,
  /\b[xyz]prv[1-9A-HJ-NP-Za-km-z]{100,}/,
];
const FEWEST_SEED_WORDS = 12;
const seedWords = lazy(() =>
  wordSet(
    orElse(() => readFileSync(join(platform().app.paths.root, 'resources/words/seed-en.txt'), 'utf8'), ''),
  ),
);

/** One word again and again opens nothing. */
const FEWEST_DIFFERENT = 6;

/** Twelve of its words in a row, numbered or not, open a wallet. No sentence is made of these alone. */
function seedPhrasesIn(text: string): string[] {
  const rows: { start: number; end: number; count: number; different: Set<string> }[] = [];
  let isGoingOn = false;
  let end = 0;
  for (const { index, 0: word } of text.matchAll(/[\p{L}\d]+/gu)) {
    const isBeside = isGoingOn && /^[\s,.:;|)"'-]*$/.test(text.slice(end, index));
    end = index + word.length;
    if (isBeside && /^\d{1,2}$/.test(word)) continue;
    const row = isBeside ? rows.at(-1) : undefined;
    const plain = word.toLowerCase();
    isGoingOn = seedWords().has(plain);
    if (isGoingOn && row)
      Object.assign(row, { end, count: row.count + 1, different: row.different.add(plain) });
    else if (isGoingOn) rows.push({ start: index, end, count: 1, different: new Set([plain]) });
  }
  return rows
    .filter(({ count, different }) => count >= FEWEST_SEED_WORDS && different.size >= FEWEST_DIFFERENT)
    .map((row) => text.slice(row.start, row.end));
}

export function holdsKey(text: string): boolean {
  return PRIVATE_KEYS.some((shape) => shape.test(text)) || seedPhrasesIn(text).length > 0;
}

/** The same as JSON. */
const LOGINS = /"(?:username|login)"\s*:\s*"[^"]*"\s*,\s*"password"\s*:\s*"[^"]+"/i;

/** The heads of the tables that browsers and password managers export. */
export function listsPasswords(text: string): boolean {
  const head =
    text
      .replace(/^\uFEFF/, '')
      .split(/\r?\n/, 1)[0]
      ?.toLowerCase() ?? '';
  const columns = head.split(/[,;\t|]/).map((column) => column.replace(/["\s_]/g, ''));
  const hasPassword = columns.some((column) =>
    /^(?:login)?pass(?:word|wort|e)$|^كلمة(?:المرور|السر)$|^motdepasse$|^contraseña$/.test(column),
  );
  return (hasPassword && columns.length > 1) || LOGINS.test(text);
}

/** A word of letters and digits, a number that is no year, or what follows "password:". */
const MAY_BE_PASSWORD =
  /(?<!\S)(?=\S*\d)(?=\S*\p{L})\S{6,}|\b(?!(?:1[5-9]|20)\d\d\b)\d{4,}\b|(?:password|passwort|pass|pin|code|login|user ?name|كلمة (?:ال)?(?:سر|مرور))\s*(?:is\b|[:=])/iu;
const FEWEST_WORDS_IN_SENTENCE = 8;

/** Mostly whole sentences, and no word among them that could be a password. */
export function onlyTells(text: string): boolean {
  const lines = text.split('\n').map((line) => line.trim());
  const sentences = lines.filter((line) => line.split(/\s+/).length >= FEWEST_WORDS_IN_SENTENCE);
  const isMostlySentences = sentences.join('').length * 2 > lines.join('').length;
  return isMostlySentences && !MAY_BE_PASSWORD.test(text);
}

/** What a document of a word processor says; of any other file, its beginning. */
export function writtenIn(path: string): string {
  const text = beginningOf(path);
  if (!text.startsWith('PK')) return text;
  const parts = orElse(() => readArchive(readFileSync(path), MOST_TEXT_BYTES), []);
  const body = findPart(parts, 'word/document.xml') ?? findPart(parts, 'content.xml');
  return (body?.toString('utf8') ?? '').replace(/<\/(?:w|text):(?:p|h)>/g, '\n').replace(/<[^>]+>/g, '');
}

/** A key stands near the beginning of its file. */
const READ_BYTES = 64 * 1024;
const MOST_TEXT_BYTES = 16 * 1024 ** 2;

/** Of an ordinary file that is there; else the empty text. */
export function beginningOf(path: string): string {
  if (!statOrNull(path)?.isFile()) return '';
  return orElse(() => {
    const file = openSync(path, 'r');
    try {
      const bytes = Buffer.alloc(READ_BYTES);
      return bytes.toString('utf8', 0, readSync(file, bytes, 0, READ_BYTES, 0));
    } finally {
      closeSync(file);
    }
  }, '');
}

/** In the place of each. */
export const HIDDEN = '[hidden]';
/** "psk" is the password of a network, and "client-key-data" opens a cluster. */
const SECRET =
  '(?:token|password|passwd|secret[-_]?key|secret|(?:api|access|account|private|pre[-_]?shared|wep)[-_]?key\\d?|client[-_]key[-_]data|(?<![a-z])psk(?![a-z])|passphrase|_pass(?![a-z_]))';
/** What a form, a type or a translation says in the place of a password. */
const NO_PASSWORD = wordSet(`
  required optional incorrect invalid valid expired changed reset hidden visible missing forgotten forgot show hide set unset new old
  same different true false yes no none null nil undefined empty default string text boolean number integer object change`);
/** Code that gets it from elsewhere, an example of one, or its name in another script. */
const STANDS_FOR_ONE = new RegExp(
  String.raw`^(?:[a-z_.]*${SECRET}[a-z_.]*|(?:your|my)[-_].*|[*•.x-]+|[^!-~]+|[$%{].*)$`,
  'i',
);

const IS_CODE = /^[a-z]+(?:[A-Z][a-z]+)+$|\?\./;

function isGivenAsPassword(value: string, name: string): boolean {
  // "Password: Show" is said on a page, and "password: Sunflower" in the settings of a program.
  const isSaid = /^[A-Z][a-z]+$/.test(name) && /^[A-Z][a-z]+[?!.…]?$/.test(value);
  return (
    !isSaid && !NO_PASSWORD.has(value.toLowerCase()) && !STANDS_FOR_ONE.test(value) && !IS_CODE.test(value)
  );
}

/** The line may be quoted by a search: "settings.yml:3:  password: …". */
const LINE_START = String.raw`^(?:[^\s:]+:)?(?:\d+[:|-])?[ \t]*`;
/** Where a program's settings name one: "password: …" in YAML, PASSWORD = '…' in Python, "'PASSWORD': '…'". */
const SETTINGS: readonly RegExp[] = [
  new RegExp(
    String.raw`(?<=(?<![\w-])["']?(?<name>[\w.-]*${SECRET})["']?[ \t]*[:=][ \t]*(?<quote>["']))[^\s"']{4,}(?=\k<quote>)`,
    'gi',
  ),
  new RegExp(
    String.raw`(?=\S)(?<=${LINE_START}(?:- )?(?<name>[\w.-]*${SECRET})[ \t]*:[ \t]+)[^\s"'#,;(){}[\]<>]{4,}(?=[ \t]*(?:#.*)?$)`,
    'gim',
  ),
  // Without quotes, what has no digit is mostly code.
  new RegExp(
    String.raw`(?=\S)(?<=${LINE_START}(?<name>[\w.-]*${SECRET})[ \t]+=[ \t]+)(?=\S*\d)[^\s"'#,;(){}[\]<>]{4,}(?=[ \t]*(?:[#;].*)?$)`,
    'gim',
  ),
];

const LINE_END = String.raw`(?:\s|\\[nr])`;
/**
 * Only what a key is made of, and not all that follows its first line: whoever writes that line into a command would hide the
 * rest of the command from everybody.
 */
const KEY_BODY = String.raw`(?:${LINE_END}+(?:Proc-Type|DEK-Info|Version|Comment): [\w ,.()/-]*)*(?:${LINE_END}+[\w+/=]{16,})*(?:${LINE_END}+[\w+/=]+(?=${LINE_END}+-----END ))?`;

/** Each stands behind what its first group holds. */
const SECRETS: readonly RegExp[] = [
  ...KEY_SHAPES,
  new RegExp(
    String.raw`-----BEGIN (?<kind>[A-Z\d ]*PRIVATE KEY(?: BLOCK)?)-----${KEY_BODY}(?:${LINE_END}*-----END \k<kind>-----)?`,
    'g',
  ),
  // "https://sam:secret@host/" and "https://token@host/"
  /(?<=\b[a-z][a-z\d+.-]*:\/\/[^\s:@/?#]*:)[^\s@/?#]+(?=@)/gi,
  /(?<=\b[a-z][a-z\d+.-]*:\/\/)(?=[^\s:@/?#]*\d)[^\s:@/?#]{16,}(?=@)/gi,
  // SHOP_API_KEY=..., also as an attribute
  new RegExp(String.raw`(?<=(?<![\w-])(?:\w*${SECRET}\w*|(?<=;\s*)pwd)=["']?)[^\s"']{6,}`, 'gi'),
  // "apiKey": "..."
  new RegExp(String.raw`(?<="[^"\n]*${SECRET}"\s*:\s*")[^\s"]{6,}(?=")`, 'gi'),
  // <password>...</password> and <add key="ApiKey" value="..." />
  new RegExp(String.raw`(?<=<[\w:]*${SECRET}>\s*)[^\s<]{6,}`, 'gi'),
  new RegExp(String.raw`(?<=(?:key|name)="[^"\n]*${SECRET}"\s+value=")[^"\n]{6,}`, 'gi'),
  // It opens a disk that BitLocker has locked.
  /(?<![\d-])\d{6}(?:-\d{6}){7}(?![\d-])/g,
  /(?<=\bauthorization\s*:\s*(?:basic|bearer|token)\s+)[^\s"']{6,}/gi,
];

function hide(text: string, mark: (secret: string) => string): string {
  const known = SECRETS.reduce((left, secret) => left.replace(secret, mark), text);
  const plain = SETTINGS.reduce(
    (left, setting) =>
      left.replace(setting, (value: string, ...found) => {
        const { name = '' }: { name?: string } = found.at(-1);
        return isGivenAsPassword(value, name) ? mark(value) : value;
      }),
    known,
  );
  return seedPhrasesIn(plain).reduce((left, phrase) => left.replaceAll(phrase, mark), plain);
}

/** What a command prints, or a file holds, without the keys and passwords in it. */
export function withoutSecrets(text: string): string {
  return hide(text, () => HIDDEN);
}

/** What stands before each mark in its line, by which the mark is known again. */
const marksIn = (text: string, mark: RegExp) =>
  [...text.matchAll(mark)].map(({ index, 0: found }) => {
    const line = text.slice(text.lastIndexOf('\n', index) + 1, index);
    return { found, before: line.replaceAll(mark, HIDDEN).replace(/\s+/g, ' ').trim() };
  });

/**
 * A text that takes the place of `before`, with the secrets that stand there in place of "[hidden]", as its writer has only
 * seen that. Throws where nobody can tell which secret is meant.
 */
export function withSecretsOf(before: string, text: string): string {
  if (!text.includes(HIDDEN)) return text;
  const secrets: string[] = [];
  const keep = (secret: string) => `[hidden${secrets.push(secret) - 1}]`;
  const marked = hide(before.replaceAll(HIDDEN, keep), keep);
  const known = marksIn(marked, /\[hidden\d+\]/g);
  // There it is a word like any other.
  if (known.length === 0) return text;
  const written = marksIn(text, /\[hidden\]/g);
  const restored = (mark: string): string =>
    mark.replace(/\[hidden(\d+)\]/g, (_, at: string) => restored(secrets[Number(at)] ?? ''));
  const meant = written.map(({ before: place }) => {
    const at = known.findIndex((one) => one.before === place);
    const [one] = at < 0 ? [] : known.splice(at, 1);
    if (!one)
      throw new Error(
        `"${place} ${HIDDEN}" stands for no secret that is there. Keep the words before each ${HIDDEN} as they were, and it stays what it is.`,
      );
    return restored(one.found);
  });
  return text.replaceAll(HIDDEN, () => meant.shift() ?? HIDDEN);
}
