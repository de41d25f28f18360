// Starts a PowerShell that goes on when this program ends. Started as a detached process it would have no console, and
// end without running its script; as a plain child it would be killed with us. One that another PowerShell starts is neither.
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { windowsArgument } from './cmd-quote.ts';
import { psQuote, runPowerShell, windowsPowerShell } from './powershell.ts';

const START_MS = 20 * SECOND_MS;

export function lastingPowerShellScript(args: readonly string[], visible: boolean): string {
  const line = psQuote(args.map(windowsArgument).join(' '));
  const start = `Start-Process -FilePath ${psQuote(windowsPowerShell())} -ArgumentList ${line} -WindowStyle ${visible ? 'Normal' : 'Hidden'} -PassThru -ErrorAction Stop`;
  return `try { (${start}).Id } catch { $_.Exception.Message; exit 1 }`;
}

/**
 * Resolves with its process id; rejects when it cannot be started. Keep what it runs in a script file: the way that it is
 * started keeps a command line to about 2,000 characters.
 */
export async function startLastingPowerShell(
  args: readonly string[],
  { visible = false, cwd }: { visible?: boolean; cwd?: string } = {},
): Promise<number> {
  const result = await runPowerShell(lastingPowerShellScript(args, visible), { timeoutMs: START_MS, cwd });
  const said = result.stdout.trim();
  if (!result.ok) throw new Error(said || result.error || `PowerShell ended: ${result.ended}`);
  return Number(said);
}
