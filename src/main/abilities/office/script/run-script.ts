// Runs one script in a PowerShell of its own. Its answer comes back in a file.
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { randomHex } from '../../../../shared/basics/ids.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { scratchPath } from '../../../core/files/scratch.ts';
import { powerShellFileText, runPowerShell } from '../../../core/process/powershell.ts';
import { parseReadBack, type OfficeAnswer } from './answer.ts';
import { STARTED } from './open-document.ts';

export const OFFICE_TIMEOUT_MS = 2 * MINUTE_MS;
const END_MS = 15 * SECOND_MS;

/** Gives the text of the answer file, or null when the script left none. */
export type OfficeRunner = (
  script: string,
  answerPath: string,
  timeoutMs: number,
  signal: AbortSignal,
) => Promise<string | null>;

/**
 * Office goes on without the script that started it, and would keep the document half changed and locked. One that shows
 * a window holds something of the person's by now, and stays.
 */
async function endStarted(listed: string): Promise<void> {
  const ids = (await readFile(listed, 'utf8').catch(() => '')).match(/\d+/g);
  if (!ids) return;
  const started = `Get-Process -Id ${ids.join(',')} -ErrorAction Ignore`;
  const end = `${started} | Where-Object { $_.MainWindowHandle -eq 0 } | Stop-Process -Force`;
  await runPowerShell(end, { timeoutMs: END_MS });
}

async function defaultRunner(
  script: string,
  answerPath: string,
  timeoutMs: number,
  signal: AbortSignal,
): Promise<string | null> {
  // The script may leave other files beside its answer.
  const folder = path.dirname(answerPath);
  const file = path.join(folder, 'script.ps1');
  try {
    // It holds the person's own words.
    await mkdir(folder, { mode: 0o700 });
    await writeFile(file, powerShellFileText(script), { mode: 0o600 });
    const { ended, error } = await runPowerShell({ file }, { timeoutMs, signal });
    if (ended === 'not-started') throw new Error(error);
    if (ended !== 'exited') await endStarted(path.join(folder, STARTED));
    if (ended === 'timeout')
      throw new Error(`Office did not answer within ${Math.round(timeoutMs / SECOND_MS)} s`);
    return await readFile(answerPath, 'utf8').catch(() => null);
  } finally {
    await rm(folder, { recursive: true, force: true }).catch(() => {});
  }
}

let runner: OfficeRunner = defaultRunner;

/** Puts another runner in place of PowerShell; without one, PowerShell comes back. */
export function replaceRunner(other: OfficeRunner = defaultRunner): void {
  runner = other;
}

/** `build` throws for a request that cannot be carried out, and then nothing runs. */
export async function runScript(
  build: (answerPath: string) => string,
  signal: AbortSignal,
  timeoutMs = OFFICE_TIMEOUT_MS,
): Promise<OfficeAnswer> {
  const answerPath = path.join(scratchPath(`office-${randomHex(12)}`), 'answer.json');
  let script;
  try {
    script = build(answerPath);
  } catch (error) {
    return { ok: false, error: errorMessage(error) };
  }
  try {
    return parseReadBack(await runner(script, answerPath, timeoutMs, signal));
  } catch (error) {
    return { ok: false, error: errorMessage(error), lost: true };
  }
}
