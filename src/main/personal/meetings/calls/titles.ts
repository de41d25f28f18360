// The meeting's own title, out of the title of its tab or window.
import type { MeetPlatform } from '../../../../shared/meetings/view.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { MEET_CODE } from '../../../../shared/meetings/meet-code.ts';

const PROGRAM_AT_END = /\s*[-|–]\s*(?:google chrome|microsoft edge|brave|google meet|zoom|microsoft teams)$/i;
const COUNT_AT_START = /^\(\d+\)\s*/;
/** Not "Meeting with the board". */
const MEET_AT_START = /^meet(?!\p{L})\s*[-–]?\s*/iu;
const ONLY_A_CODE = new RegExp(`^${MEET_CODE.source}$`, 'i');

export function tidyTitle(title: string, platform: MeetPlatform): string {
  const bare = collapseSpaces(title).replace(PROGRAM_AT_END, '').replace(COUNT_AT_START, '');
  const own = (platform === 'google_meet' ? bare.replace(MEET_AT_START, '') : bare).trim();
  return ONLY_A_CODE.test(own) ? '' : own;
}
