// Which Office programs are installed, and whether Outlook is the person's mail program. Asking starts none of them.
import { MINUTE_MS, SECOND_MS } from '../../../shared/basics/time.ts';
import { asNumber, toText } from '../../../shared/basics/records.ts';
import { isWindows } from '../../core/machine/os.ts';
import { prelude, scriptText } from './script/frame.ts';
import { replaceRunner, runScript, type OfficeRunner } from './script/run-script.ts';

export interface OfficeProbeResult {
  word: boolean;
  excel: boolean;
  /** It has an account, too. */
  outlook: boolean;
  /** It handles mail links; where nothing was chosen for those, it is the default mail program. */
  outlookDefault: boolean;
}

const PROBE_MS = 30 * SECOND_MS;
const KEPT_MS = 10 * MINUTE_MS;
const NOTHING: OfficeProbeResult = { word: false, excel: false, outlook: false, outlookDefault: false };

/** Up to Outlook 2010, they are where Windows keeps those of every mail program. */
const OUTLOOK_PROFILES = [
  String.raw`HKCU:\Software\Microsoft\Office\*\Outlook\Profiles\*`,
  String.raw`HKCU:\Software\Microsoft\Windows NT\CurrentVersion\Windows Messaging Subsystem\Profiles\*`,
];

let fixed: OfficeProbeResult | undefined;
let last: { at: number; result: OfficeProbeResult } | undefined;

/**
 * For tests: stands in for PowerShell and for what is installed. Without arguments, the real ones come back.
 * @public Tests begin anew with it
 */
export function setOfficeRunner(runner?: OfficeRunner, probe?: OfficeProbeResult): void {
  replaceRunner(runner);
  fixed = probe;
  last = undefined;
}

export function probeScript(answerPath: string): string {
  return scriptText([
    ...prelude(answerPath),
    'function Has($progId) {',
    '  try { $null -ne [System.Type]::GetTypeFromProgID($progId) } catch { $false }',
    '}',
    'function Registered($key, $name) {',
    `  try { [string](Get-Item -LiteralPath $key).GetValue($name) } catch { '' }`,
    '}',
    String.raw`$mailto = Registered 'HKCU:\Software\Microsoft\Windows\Shell\Associations\UrlAssociations\mailto\UserChoice' 'ProgId'`,
    String.raw`$mailClient = Registered 'HKCU:\Software\Clients\Mail' ''`,
    String.raw`if ($mailClient -eq '') { $mailClient = Registered 'HKLM:\Software\Clients\Mail' '' }`,
    // Without a profile, Outlook would only ask for a first account.
    `$profiles = Get-ChildItem ${OUTLOOK_PROFILES.map((key) => `'${key}'`).join(', ')} -ErrorAction Ignore`,
    'Save @{',
    '  ok = $true',
    `  word = Has 'Word.Application'`,
    `  excel = Has 'Excel.Application'`,
    `  outlook = Has 'Outlook.Application'`,
    '  mailto = $mailto',
    '  mailClient = $mailClient',
    '  outlookProfiles = @($profiles).Count',
    '}',
  ]);
}

function isOutlookClient(program: string): boolean {
  return /outlook/i.test(program);
}

export async function officeProbe(signal: AbortSignal): Promise<OfficeProbeResult> {
  if (fixed) return fixed;
  if (!isWindows()) return NOTHING;
  if (last && Date.now() - last.at < KEPT_MS) return last.result;
  const answer = await runScript(probeScript, signal, PROBE_MS);
  const has = (program: string) => answer.ok && answer[program] === true;
  const result = {
    word: has('word'),
    excel: has('excel'),
    outlook: has('outlook') && asNumber(answer.outlookProfiles) > 0,
    outlookDefault: answer.ok && isOutlookClient(toText(answer.mailto) || toText(answer.mailClient)),
  };
  // A probe that the person stopped says nothing about the next ten minutes.
  if (!signal.aborted) last = { at: Date.now(), result };
  return result;
}
