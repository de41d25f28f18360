// Where a call of git works, and whether the repository there would let it only look.
import { existsSync } from 'node:fs';
import { resolve } from 'node:path';
import { isInside } from '../../../../core/files/inside-folder.ts';
import { isFolder } from '../../../../core/store/file-facts.ts';
import { mayLookAt } from '../may-look.ts';
import type { Place, Word } from '../words.ts';
import { repositoryAround } from './repository.ts';

interface GitCall {
  /** Where it works. */
  place: Place;
  /** From its command on. */
  words: readonly Word[];
}

/** Past the options that say where it works and that it pages nothing. */
export function gitCall(words: readonly Word[], place: Place): GitCall {
  const [option, to, ...rest] = words;
  if (/^(?:--no-pager|-P)$/.test(option?.text ?? '')) return gitCall(words.slice(1), place);
  if (option?.text !== '-C' || !to || !mayLookAt(to, place)) return { place, words };
  return gitCall(rest, { ...place, folder: resolve(place.folder, to.text) });
}

/** Without a repository these compare, or search, any folder. */
const ANYWHERE = /^(?:diff|grep)$/;

/** Whether git runs nothing there by itself, and is asked for nothing outside of the project. */
export function staysInProject({ place: { folder }, words: [command, ...others] }: GitCall): boolean {
  const repository = repositoryAround(folder);
  if (repository?.runsPrograms || (!repository && ANYWHERE.test(command?.text ?? ''))) return false;
  const named = others.map(({ text }) => text).filter((text) => !text.startsWith('-'));
  const paths = named.map((text) => resolve(folder, text));
  // Outside of it git compares any two places.
  if (paths.length > 1 && paths.every((path) => existsSync(path)) && paths.some(isFolder)) return false;
  return paths.every((path) => isInside(repository?.root ?? folder, path));
}
