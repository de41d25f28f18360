// Runs one script in a PowerShell of its own. Its answer comes back in a file.
import { readFile, rm, writeFile } from 'node:fs/promises';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { randomHex } from '../../../../shared/basics/ids.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { scratchPath } from '../../../core/files/scratch.ts';
import { powerShellFileText, runPowerShell } from '../../../core/process/powershell.ts';
import { parseReadBack, type OfficeAnswer } from './answer.ts';

export const OFFICE_TIMEOUT_MS = 2 * MINUTE_MS;

/** Gives the text of the answer file, or null when the script left none. */
export type OfficeRunner = (
  script: string,
  answerPath: string,
  timeoutMs: number,
  signal: AbortSignal,
) => Promise<string | null>;

function temporaryFile(ending: string): string {
  return scratchPath(`office-${randomHex(12)}${ending}`);
}

async function defaultRunner(
  script: string,
  answerPath: string,
  timeoutMs: number,
  signal: AbortSignal,
): Promise<string | null> {
  const file = temporaryFile('.ps1');
  try {
    // It holds the person's own words.
    await writeFile(file, powerShellFileText(script), { mode: 0o600 });
    const { ended, error } = await runPowerShell({ file }, { timeoutMs, signal });
    if (ended === 'not-started') throw new Error(error);
    if (ended === 'timeout')
      throw new Error(`Office did not answer within ${Math.round(timeoutMs / SECOND_MS)} s`);
    return await readFile(answerPath, 'utf8').catch(() => null);
  } finally {
    await Promise.all([file, answerPath].map((path) => rm(path, { force: true }).catch(() => {})));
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
  const answerPath = temporaryFile('.json');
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
