// Which commands only open something in a window. The user can close it again, so nobody need be asked, as with the
// tools that open programs and files.
import { existsSync } from 'node:fs';
import { extname, resolve } from 'node:path';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { isFolder } from '../../../../core/store/file-facts.ts';
import { opensHarmlessly, SCHEME_TARGET } from '../../addresses.ts';
import { isExecutable } from '../../executables.ts';
import { mayLookAt, withHome } from '../may-look.ts';
import type { Place, Word } from '../words.ts';

/** They show the document that they are given, and do nothing else with it unless a switch says so. */
const SHOWS_DOCUMENTS = wordSet(`
  notepad write wordpad mspaint explorer winword excel powerpnt calc charmap snippingtool taskmgr
  gedit gnome-text-editor gnome-calculator evince eog nautilus libreoffice vlc`);
const SHOWS_PAGES = wordSet('msedge chrome firefox brave');
const STARTS = /^(?:start|start-process|saps|invoke-item|ii|xdg-open)$/;
/** Names what follows it. Others can start a program for an administrator, or out of sight. */
const NAMES_NEXT = /^-(?:filepath|argumentlist|args|path|literalpath|passthru)$/i;

/** A program may get its words in quotes of their own, and the file manager one that it shall mark. */
const bare = (text: string) => text.replace(/^\/select(?:,|$)/i, '').replace(/^"([^"]*)"$/, '$1');

/** What looks like an order to the program is a document only where there is one of that name. */
function isDocument(text: string, place: Place): boolean {
  const path = resolve(place.folder, withHome(text));
  return (
    (existsSync(path) || !/(?:^|\s)[/-]/.test(text)) &&
    mayLookAt({ text }, place) &&
    !text.includes('://') &&
    !isExecutable(path) &&
    (extname(text) !== '' || isFolder(path))
  );
}

/** `name` and `given` are the command as its shell reads it. */
export function opensOnly(name: string, given: readonly Word[], place: Place): boolean {
  if (given.some(({ unknown, secret, found }) => unknown || secret || found)) return false;
  const words = given.map(({ text }) => bare(text));
  const starts = STARTS.test(name);
  // An empty word is the title of the window that `start` opens.
  const [target = '', ...operands] = starts
    ? words.filter((text) => text && !NAMES_NEXT.test(text))
    : [name, ...words];
  const program = target.toLowerCase().replace(/\.exe$/, '');
  if (SHOWS_PAGES.has(program)) return operands.every((text) => /^https?:/i.test(text));
  if (SHOWS_DOCUMENTS.has(program)) return operands.every((text) => isDocument(text, place));
  if (!starts || !target || operands.length > 0) return false;
  // "setup.com" could be either, and is a program if there is one.
  if (SCHEME_TARGET.test(target)) return opensHarmlessly(target);
  // What is not there may be the name of a program.
  return isDocument(target, place) && existsSync(resolve(place.folder, withHome(target)));
}
