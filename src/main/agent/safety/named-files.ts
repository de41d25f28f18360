// Whether the person's own words name a file, so that it may be changed at their wish.
import { readdirSync } from 'node:fs';
import { basename, dirname, parse } from 'node:path';
import { orElse } from '../../../shared/basics/attempt.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';
import { homeFolder, KNOWN_FOLDERS, knownFolder } from '../../core/files/known-folders.ts';

/** They stand in most sentences about files, and name none. */
const NAMES_NOTHING = wordSet(`
  the and for from with into onto about this that these those its all any new old last first next my your our their his her
  to of in on at by or an is a file files folder document documents text copy version final draft picture pictures photo
  photos table page pages
  في من على الى إلى عن مع هذا هذه ملف الملف مجلد المجلد`);
/** Another file of so many could be meant as well. */
const MANY_FILES = 2000;

const wordsIn = (text: string): string[] => text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? [];

/** Those that tell a file from others. A year or a number alone does not. */
const tellingWords = (name: string) =>
  new Set(wordsIn(parse(name).name).filter((word) => !NAMES_NOTHING.has(word) && !/^\d+$/.test(word)));

/** The words one after another, whatever stands between them: "shopping-list.txt" is "the shopping list". */
function saysAll(said: readonly string[], name: string): boolean {
  const wanted = wordsIn(name);
  return wanted.length > 0 && ` ${said.join(' ')} `.includes(` ${wanted.join(' ')} `);
}

/** The names of the folders that a file lies in, up to the user's own ones, such as Documents. */
function foldersAround(path: string): string[] {
  const folder = dirname(path);
  const isOutermost = folder === path || [homeFolder(), ...KNOWN_FOLDERS.map(knownFolder)].includes(folder);
  return isOutermost ? [] : [basename(folder), ...foldersAround(folder)];
}

const WANTS_NEW_FILE =
  /\b(?:new|another|separate) (?:file|document|workbook|spreadsheet)\b|\bcopy\b|(?:ملف|مستند|جدول)(?:ا|اً)? (?:جديد|آخر|منفصل)|نسخة/i;

/** Whether the file may be changed for these words. "Put the budget in a new file" only says what to put there. */
export const namesFileToChange = (text: string, path: string) =>
  !WANTS_NEW_FILE.test(text) && namesFile(text, path);

/**
 * By its whole name, with its ending or without; or by words of it that no other file of its folder has too, as "my CV" does
 * "Nora Hassan CV 2026.docx"; or by the name of a folder of theirs that it lies in.
 */
function namesFile(text: string, path: string): boolean {
  const words = wordsIn(text);
  // "My to-do file" is "todo.txt".
  const said = [...words, ...words.map((word, at) => word + (words[at + 1] ?? ''))];
  const { base, name } = parse(path);
  const isTelling = (written: string) => tellingWords(written).size > 0;
  if (saysAll(said, base) || (isTelling(name) && saysAll(said, name))) return true;
  if (foldersAround(path).some((folder) => isTelling(folder) && saysAll(said, folder))) return true;
  const telling = [...tellingWords(base)];
  const named = telling.filter((word) => said.includes(word));
  if (named.length === 0) return false;
  const others = orElse(() => readdirSync(dirname(path)), []).filter((other) => other !== base);
  return (
    others.length < MANY_FILES &&
    !others.some((other) => {
      const words = tellingWords(other);
      return named.every((word) => words.has(word));
    })
  );
}
