// The stores that yesterday's digest is made from.
import type { DigestSources } from '../../../../shared/grow/day-card/digest.ts';
import { listRuns, savedLedger } from '../../../agent/store/runs.ts';
import { readData } from '../../../core/store/data/data-file.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { listMeetings } from '../../../personal/meetings/store/meetings.ts';
import { listNotes } from '../../../personal/notes/store/notes.ts';
import { growFile } from '../grow-file.ts';
import { listOrNone } from '../progress.ts';

export function readSources(): DigestSources {
  const { goals, local } = growFile();
  return {
    transcripts: listOrNone(() => readData().transcripts),
    runs: listOrNone(listRuns),
    notes: listOrNone(listNotes),
    meetings: listOrNone(listMeetings),
    saved: listOrNone(savedLedger),
    typingWpm: getSettings().typingWpm,
    otherDays: [...goals.map(({ day }) => day), ...Object.keys(local)],
  };
}
