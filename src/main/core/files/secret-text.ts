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

const HIDDEN = '[hidden]';
const PEM_BLOCK = /-----BEGIN ([A-Z\d ]*PRIVATE KEY(?: BLOCK)?)-----[^]*?(?:-----END \1-----|$)/g;
/** "https://sam:secret@host/" and "https://token@host/" */
const IN_ADDRESS =
  /\b([a-z][a-z\d+.-]*:\/\/)(?:([^\s:@/?#]*):[^\s@/?#]+|(?=[^\s:@/?#]*\d)[^\s:@/?#]{16,})@/gi;
const NAMED_SECRET =
  /(?<![\w-])(\w*(?:TOKEN|PASSWORD|PASSWD|SECRET|API_?KEY|ACCESS_?KEY|PRIVATE_?KEY|PASSPHRASE)\w*=)["']?[^\s"']{6,}["']?/gim;

/** What a command prints, without the keys and passwords in it. */
export function withoutSecrets(printed: string): string {
  const shaped = KEY_SHAPES.reduce((text, shape) => text.replace(shape, HIDDEN), printed);
  const plain = shaped
    .replace(PEM_BLOCK, HIDDEN)
    .replace(IN_ADDRESS, (_, scheme: string, user?: string) => `${scheme}${user ? `${user}:` : ''}${HIDDEN}@`)
    .replace(NAMED_SECRET, `$1${HIDDEN}`);
  return seedPhrasesIn(plain).reduce((text, phrase) => text.replaceAll(phrase, HIDDEN), plain);
}
