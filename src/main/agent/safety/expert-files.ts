// Files whose text says nothing to somebody who does not program: scripts, settings and code.
import { extname } from 'node:path';
import { wordSet } from '../../../shared/text/word-sets.ts';
import { isExecutable } from './executables.ts';
import { takesEffect } from './way-back.ts';

const CODE = wordSet(`
  .json .jsonc .yaml .yml .toml .ini .conf .cfg .xml .plist .service .timer .properties .env .html .htm .css .scss .sql
  .ts .tsx .jsx .mjs .cjs .c .h .cpp .hpp .cs .go .rs .java .kt .swift .php .lua .r .svg .tex .gradle`);
/** Also where programs read them, these are written for people. */
const IN_WORDS = /\.(?:md|markdown|txt|rst)$/i;

export function isForExperts(path: string): boolean {
  if (IN_WORDS.test(path)) return false;
  return CODE.has(extname(path).toLowerCase()) || isExecutable(path) || takesEffect(path);
}
