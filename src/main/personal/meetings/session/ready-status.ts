// What the bar says of a meeting that has been written up.
import { type Said, said } from '../../../../shared/language/said.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { isIncognito } from '../../../core/store/incognito.ts';

const NOT_KEPT = said('Nothing of this meeting was kept, because of Incognito.');
const NO_TASKS = said('Nothing was committed to in this meeting.');
const UNHEARD = {
  all: said('Nothing could be transcribed yet. The sound is kept.'),
  part: said('Not everything could be transcribed yet. The sound is kept.'),
};
const UNREAD = {
  all: said('This meeting could not be analysed. The transcript is saved.'),
  part: said('Not all of this meeting could be analysed. The transcript is saved.'),
};

/** It calls ready only what lacks nothing. */
export function readyStatus(wrap: Wrap): Said {
  if (isIncognito()) return NOT_KEPT;
  const { tasks, segments, unread, unheardMs } = wrap;
  if (unheardMs) return UNHEARD[segments.length === 0 ? 'all' : 'part'];
  if (unread) return UNREAD[unread];
  const { length: count } = tasks.filter(({ status }) => status !== 'dismissed');
  const counted = count === 1 ? said('1 task') : said('{count} tasks', { count });
  return said('Ready — {status}', { status: FLAGS.meetRepair && count === 0 ? NO_TASKS : counted });
}
