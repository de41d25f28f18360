// Speaks with the voice that Windows has, where no local voice can.
import { existsSync } from 'node:fs';
import { rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { newId } from '../../../../shared/basics/ids.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { firstLine } from '../../../../shared/text/cut.ts';
import { scratchPath } from '../../../core/files/scratch.ts';
import { logger } from '../../../core/log/logger.ts';
import { runPowerShell } from '../../../core/process/powershell.ts';
import { primaryLanguage, runsOf } from './plan.ts';

const log = logger('tts');

const SPEAK_LIMIT_MS = 10 * MINUTE_MS;

/** That of most of the text. */
function languageOf(text: string): string {
  const runs = runsOf(text).toSorted((one, other) => other.text.length - one.text.length);
  return runs[0]?.language ?? primaryLanguage();
}

export const hasWindowsVoice = () => platform().app.os === 'win32';

/** Aloud, or into a file. False when nothing was spoken; off Windows, always. */
export async function speakWithWindows(
  text: string,
  {
    wavFile,
    signal,
    limitMs = SPEAK_LIMIT_MS,
  }: { wavFile?: string; signal?: AbortSignal; limitMs?: number } = {},
): Promise<boolean> {
  if (!hasWindowsVoice()) return false;
  const textFile = scratchPath(`${newId('speak')}.txt`);
  try {
    await writeFile(textFile, text, 'utf8');
    const file = path.join(platform().app.paths.root, 'resources', 'speak.ps1');
    const args = [textFile, languageOf(text), ...(wavFile ? [wavFile] : [])];
    const { ok, ended, stderr } = await runPowerShell({ file, args }, { timeoutMs: limitMs, signal });
    if (!ok && ended === 'exited') log.warn(`the Windows voice failed: ${firstLine(stderr.trim())}`);
    return ok && (!wavFile || existsSync(wavFile));
  } catch {
    return false;
  } finally {
    await rm(textFile, { force: true }).catch(() => {});
  }
}
