// The programs of Windows, and the command prompt's own commands. What belongs on a line is said in posix.ts.
import type { Row } from '../judge/line.ts';

/** Other shells know these by other meanings, or only with their ending. */
export const PROMPT: readonly Row[] = [
  ['echo rem title color cls pause exit setlocal endlocal', /^/, 'any'],
  ['dir', /^(?:(?:(?:\/[abdlnopqrstwx4c][-:\w]*)+|[^/ ][^ ]*)(?: |$))*$/i],
  ['type', '', 'reads'],
  ['find', '/v /c /n /i', 'text reads'],
  ['sort', '/r /unique /o=writes', 'reads'],
  ['where', '/q /t /f /r=', 'sees'],
  ['date time', /^\/t$/i],
  ['ver path', ''],
  ['set', /^(?:path|pathext|os|username|userprofile|computername|temp|number_of_processors|processor_\w+)$/i],
  ['copy', '/a /b /d /v /n /y /-y /z', 'copy from to', /^[^+]*$/],
  ['copy', '/a /b /v /y /-y', 'join from to', /\+/],
  ['move', '/y', 'move from to'],
  ['ren rename', '', 'rename from to'],
  ['del erase', '/f /q /s /p', 'deletes'],
  ['rd rmdir', '/s /q', 'deletes'],
  ['md mkdir', '', 'makes'],
];

const ROBOCOPY = '/s /e /l /xc /xn /xo /np /nfl /ndl /njh /njs /z /r=text /w=text';

export const WINDOWS: readonly Row[] = [
  ['more', '/e /c /p /s', 'reads'],
  ['findstr', '/b /e /l /r /i /x /v /n /m /o /p /offline /c=text /s:searches', 'text reads'],
  ['fc', '/a /b /c /l /n /t /u /w', 'reads'],
  ['tree', '/f /a', 'sees'],
  ['whoami', /^(?:\/(?:all|user|groups|priv|upn|fo \w+|nh)(?: |$))*$/i],
  ['hostname chcp', ''],
  ['systeminfo driverquery getmac', '/fo=text /nh /v /si'],
  ['tasklist', '/v /svc /m /fi=text /fo=text /nh /apps'],
  ['ipconfig', /^(?:\/(?:all|displaydns))?$/i],
  ['netstat', /^(?:[-/][abefnoqrstxy]+(?: -?p \w+)?)?$/i],
  ['reg: add', '/v=text /t=text /d=text /f', 'look', / \/v /i],
  ['reg: query', '/s:deep /v=text /ve /reg=text', 'key'],
  ['tar', /^-?(?=\w*t)[tvzjJ]+f [^ ]+$/],
  ['netsh', /^(?:wlan show (?:interfaces|networks|profiles|drivers)|interface (?:ip |ipv4 )?show \w+)$/i],
  ['powercfg', /^[-/](?:l|list|getactivescheme|a|availablesleepstates|requests)$/i],
  ['powercfg', '/batteryreport /sleepstudy /duration=text /output=writes'],
  ['clip', /^$/, 'light'],
  ['timeout', /^(?:\/t )?\d+(?: \/nobreak)?$/i],
  ['xcopy', '/s /e /i /c /y /q /h /k /r /d', 'copy from to'],
  ['robocopy', ROBOCOPY, 'copy from to names', /^(?!.*\/(?:mir|purge|mov))/i],
  // It only lists what it would do.
  ['robocopy', `${ROBOCOPY} /mir /purge /mov /move`, 'sees sees names', /(?:^| )\/l(?: |$)/i],
];
