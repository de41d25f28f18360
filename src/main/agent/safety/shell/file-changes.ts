// The files that a shell command would change, by their whole paths.
import type { FileChange } from '../tool-facts.ts';
import { effectPlace } from './effect-place.ts';
import { type FileEffect, shellFileEffects } from './file-effects.ts';

/** Nothing that a command deletes goes to the Recycle Bin. */
function changeOf({ action, target, to }: FileEffect, cwd: string): FileChange[] {
  const path = effectPlace(target, cwd);
  const destination = to && effectPlace(to, cwd);
  if (!path) return [];
  return [
    {
      action,
      path,
      ...(destination && { to: destination }),
      ...(action === 'delete' && { permanent: true }),
    },
  ];
}

export function shellFileChanges(command: string, cwd: string): FileChange[] {
  return shellFileEffects(command).flatMap((effect) => changeOf(effect, cwd));
}
