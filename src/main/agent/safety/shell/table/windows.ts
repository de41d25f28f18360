// The programs of Windows, and the command prompt's own commands. `judge/line.ts` says how a row is written.
import type { Row } from '../judge/line.ts';

/** Other shells know these by other meanings, or only with their ending. */
export const PROMPT: readonly Row[] = [
  ['says', 'echo rem title color cls pause exit setlocal endlocal ver vol path'],
  ['tells', 'dir where'],
  ['reads', 'type find'],
  ['reads', 'sort', '>/o'],
  ['says', 'date time', /^\/t$/i],
  [
    'says',
    'set',
    /^(?:path|pathext|os|username|userprofile|computername|temp|number_of_processors|processor_\w+|\/a [\d ()+*/%-]+)$/i,
  ],
  ['copy', 'copy', '', /^[^+]*$/],
  ['join', 'copy', '', /\+/],
  ['move', 'move'],
  ['rename', 'ren rename'],
  ['deletes', 'del erase rd rmdir'],
  ['makes', 'md mkdir'],
];

/** A key that only says how Windows looks. The same command with another value sets it back. */
const LOOKS = String.raw`hk(?:cu|ey_current_user):?\\software\\microsoft\\windows\\currentversion\\(?:themes\\personalize|explorer\\advanced)`;
/** Only that key may have a place among the words. */
export const SETS_LOOKS = new RegExp(
  String.raw`^(?=.*${LOOKS}(?: |$))(?:(?:${LOOKS}|[^ \\:]+)(?: |$))+$`,
  'i',
);

export const WINDOWS: readonly Row[] = [
  ['reads', 'more fc'],
  ['reads', 'findstr', '*/s !/f !/g !/d'],
  ['tells', 'tree'],
  ['says', 'whoami', /^(?:\/(?:all|user|groups|priv|upn|fo \w+|nh)(?: |$))*$/i],
  ['says', 'hostname chcp', /^$/],
  ['says', 'systeminfo driverquery getmac tasklist', /^(?!.*\/(?:s|u|p)(?: |$))/i],
  ['tells', 'certutil', /^-hashfile [^ ]+(?: (?:md5|sha\d+))?$/i],
  ['says', 'ipconfig', /^(?:\/(?:all|displaydns))?$/i],
  ['says', 'netstat', /^(?:[-/][abefnoqrstxy]+(?: -?p \w+)?)?$/i],
  ['light', 'reg add', SETS_LOOKS],
  ['tells', 'reg: query', '*/s'],
  ['reads', 'tar', /^-?(?=\w*t)[tvzjJ]+f [^ ]+$/],
  [
    'says',
    'netsh',
    /^(?:wlan show (?:interfaces|networks|profiles|drivers)|interface (?:ip |ipv4 )?show \w+)$/i,
  ],
  ['says', 'powercfg', /^[-/](?:l|list|getactivescheme|a|availablesleepstates|requests)$/i],
  ['says', 'powercfg', '>/output', /^\/(?:batteryreport|sleepstudy)(?: \/duration \d+| \/output [^ ]+)*$/i],
  ['light', 'clip', /^$/],
  ['says', 'timeout', /^(?:\/t )?\d+(?: \/nobreak)?$/i],
  ['copy', 'xcopy', '', /^[^ /]+ [^ /]+(?: \/[seicyqhkrd])*$/i],
  ['copy', 'robocopy', '', /^[^ /]+ [^ /]+(?: \/(?:s|e|xc|xn|xo|np|nfl|ndl|njh|njs|z|[rw]:\d+))*$/i],
  // It only lists what it would do.
  ['tells', 'robocopy', '', /(?:^| )\/l(?: |$)/i],
];
