// Whether a yes to a command also holds for the next time, as for the tests of a project that is being mended.
import { riskyWordsIn } from '../../../../shared/agent/safety/outward-names.ts';
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { mustAskAnyway } from '../always-ask.ts';
import { shellFileEffects } from './file-effects.ts';
import { commandPurposes } from './purposes.ts';
import { shellCall } from './read-only.ts';

const HANDS_OVER = /\b(?:push|upload|ssh|scp|sftp|rsync)\b/i;

/**
 * The command and its folder, by which it is known again. Null for one that does something of its own each time: it sends,
 * prints, pays or installs, or it changes files that it names.
 */
export function repeatKey(args: UnknownRecord): string | null {
  const { command, powershell } = shellCall(args);
  const doesMore =
    HANDS_OVER.test(command) ||
    mustAskAnyway(command) ||
    riskyWordsIn(command).length > 0 ||
    commandPurposes(command).length > 0 ||
    shellFileEffects(command).length > 0;
  return command && !doesMore ? JSON.stringify([command, powershell, resolvePath(toText(args.cwd))]) : null;
}
