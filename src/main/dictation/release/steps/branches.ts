// When each spoken branch is asked. What it then does belongs to the feature that fills its slot.
import { logger } from '../../../core/log/logger.ts';
import { spokenBranches, type BranchName } from '../../slots.ts';
import type { Step } from '../release.ts';

const commandLog = logger('command');

export function askBranch(name: BranchName): Step {
  return (release) => spokenBranches.get(name)?.(release);
}

export function askUnlessVerbatim(name: BranchName): Step {
  return (release) => (release.intent.verbatim ? undefined : askBranch(name)(release));
}

export const noteBranch: Step = (release) => (release.noteKind ? askBranch('note')(release) : undefined);

export const meetingBranch: Step = (release) =>
  release.request.commandMode ? undefined : askBranch('meeting')(release);

export const commandModeBranch: Step = async (release) => {
  if (!release.request.commandMode) return undefined;
  release.selection = (await release.request.selection) ?? '';
  release.signal.throwIfAborted();
  if (release.selection.trim()) return askBranch('commandMode')(release);
  commandLog.info('nothing was selected — typing it as an ordinary dictation instead');
  return undefined;
};
