// What the bar says of a meeting that has been written up.
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { wrapEmptyStates } from '../speakers/turns.ts';
import { listRules } from '../store/people.ts';

const UNHEARD = {
  all: 'Nothing could be transcribed yet. The sound is kept.',
  part: 'Not everything could be transcribed yet. The sound is kept.',
};
const UNREAD = {
  all: 'This meeting could not be analysed. The transcript is saved.',
  part: 'Not all of this meeting could be analysed. The transcript is saved.',
};

export function readyStatus(wrap: Wrap): string {
  const { tasks, rulesApplied, participants, segments, unread, unheardMs } = wrap;
  if (unheardMs) return UNHEARD[segments.length === 0 ? 'all' : 'part'];
  if (unread) return UNREAD[unread];
  const open = tasks.filter(({ status }) => status !== 'dismissed');
  const mineCount = open.filter(({ mine }) => mine).length;
  const { overall } = wrapEmptyStates({
    mineCount,
    theirsCount: open.length - mineCount,
    ruleCount: listRules().length,
    appliedCount: rulesApplied.length,
    participantCount: participants.length,
  });
  return (FLAGS.meetRepair && overall) || counted(tasks.length, 'task');
}
