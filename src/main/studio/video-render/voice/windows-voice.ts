// Speaks a line with the voice that Windows has, where the agent's own cannot.
import { existsSync } from 'node:fs';
import { rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { psQuote, runPowerShell } from '../../../core/process/powershell.ts';

const SPEAK_LIMIT_MS = 60_000;

/** The text comes from a file, so that nothing in it is ever part of the command. */
export function speakScript(textFile: string, wavFile: string): string {
  return [
    'Add-Type -AssemblyName System.Speech',
    '$voice = New-Object System.Speech.Synthesis.SpeechSynthesizer',
    `$voice.SetOutputToWaveFile(${psQuote(wavFile)})`,
    `$voice.Speak([System.IO.File]::ReadAllText(${psQuote(textFile)}, [System.Text.Encoding]::UTF8))`,
    '$voice.Dispose()',
  ].join('\n');
}

export async function speakWithWindows(
  text: string,
  wavFile: string,
  signal?: AbortSignal,
): Promise<boolean> {
  const { os, paths } = platform().app;
  if (os !== 'win32') return false;
  const textFile = path.join(paths.temp, `dorvane-vo-${process.pid}-${Date.now()}.txt`);
  try {
    await writeFile(textFile, text, 'utf8');
    const script = speakScript(textFile, wavFile);
    const { ok } = await runPowerShell(script, { timeoutMs: SPEAK_LIMIT_MS, signal });
    return ok && existsSync(wavFile);
  } catch {
    return false;
  } finally {
    await rm(textFile, { force: true }).catch(() => {});
  }
}
