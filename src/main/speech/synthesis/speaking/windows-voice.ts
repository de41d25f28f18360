// Speaks with the voice that Windows has, where no local voice can.
import { existsSync } from 'node:fs';
import { rm, writeFile } from 'node:fs/promises';
import { platform } from '../../../../platform/current.ts';
import { newId } from '../../../../shared/basics/ids.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { scratchPath } from '../../../core/files/scratch.ts';
import { psQuote, runPowerShell } from '../../../core/process/powershell.ts';

const SPEAK_LIMIT_MS = 10 * MINUTE_MS;

/** The text comes from a file, so that nothing in it is ever part of the command. */
export function speakScript(textFile: string, wavFile?: string): string {
  return [
    'Add-Type -AssemblyName System.Speech',
    '$voice = New-Object System.Speech.Synthesis.SpeechSynthesizer',
    ...(wavFile ? [`$voice.SetOutputToWaveFile(${psQuote(wavFile)})`] : []),
    `$voice.Speak([System.IO.File]::ReadAllText(${psQuote(textFile)}, [System.Text.Encoding]::UTF8))`,
    '$voice.Dispose()',
  ].join('\n');
}

/** Aloud, or into a file. False when nothing was spoken; off Windows, always. */
export async function speakWithWindows(
  text: string,
  {
    wavFile,
    signal,
    limitMs = SPEAK_LIMIT_MS,
  }: { wavFile?: string; signal?: AbortSignal; limitMs?: number } = {},
): Promise<boolean> {
  const { os } = platform().app;
  if (os !== 'win32') return false;
  const textFile = scratchPath(`${newId('speak')}.txt`);
  try {
    await writeFile(textFile, text, 'utf8');
    const { ok } = await runPowerShell(speakScript(textFile, wavFile), { timeoutMs: limitMs, signal });
    return ok && (!wavFile || existsSync(wavFile));
  } catch {
    return false;
  } finally {
    await rm(textFile, { force: true }).catch(() => {});
  }
}
