// "python -m pip" is the program pip, and "python -m pytest" is pytest.
import { holdsModules } from '../python/reads-only.ts';
import type { Place, Word } from '../words.ts';

const PROGRAMS = /^(?:pip|pytest|unittest|ruff|black|mypy)$/;

/** The program that Python is told to run by its name. Null for any other call. */
export function moduleRun(name: string, [option, module, ...others]: readonly Word[], place: Place) {
  const isByName = /^(?:python3?|py)$/.test(name) && option?.text === '-m';
  if (!isByName || !module || module.unknown || !PROGRAMS.test(module.text)) return null;
  // A file of that name in the folder would run in its place, and only a task of the project may be its own.
  if (module.text === 'pip' && holdsModules(place.folder)) return null;
  return { name: module.text, words: others };
}
