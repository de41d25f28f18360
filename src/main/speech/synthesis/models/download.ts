// Downloads one file of a voice.
import fs from 'node:fs/promises';
import { renameInTime } from '../../../core/store/atomic-file.ts';
import path from 'node:path';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { asSaid, type Said, said } from '../../../../shared/language/said.ts';
import { networkReason } from '../../../core/net/network-reason.ts';
import { refuseWebPage } from '../../../core/net/sign-in-page.ts';
import { whileHeld } from '../../transcription/offline/download/holds.ts';
import { reportVoiceProgress } from './voice-progress.ts';

const STEP_PERCENT = 10;

interface VoiceDownload {
  url: string;
  file: string;
  /** Its name, in messages. */
  language: Said;
  /** Used when the server does not say how long the file is. */
  approxBytes: number;
  /** Then, fewer bytes than this are no whole file. */
  leastBytes?: number;
}

function progressReport(language: Said, expected: number): (bytes: number) => void {
  let step = 0;
  return (bytes) => {
    const percent = Math.floor((bytes * 100) / expected);
    if (percent < step + STEP_PERCENT) return;
    step = percent - (percent % STEP_PERCENT);
    reportVoiceProgress(said('Downloading the {language} voice… {percent}%', { language, percent: step }));
  };
}

/** What `fetch` throws of a connection that fails or breaks is a TypeError. Anything else comes back as it was. */
function explained(error: unknown, language: Said): unknown {
  if (!(error instanceof TypeError)) return error;
  const reason = asSaid(networkReason(error));
  return new SaidError(
    said('The {language} voice is not downloaded yet, and cannot be now: {reason}', { language, reason }),
  );
}

/** The file gets its name once it is whole. */
export async function downloadVoiceFile(
  { url, file, language, approxBytes, leastBytes = 0 }: VoiceDownload,
  signal: AbortSignal,
): Promise<void> {
  await fs.mkdir(path.dirname(file), { recursive: true });
  await whileHeld(signal);
  const response = await fetch(url, { signal, headers: { 'accept-encoding': 'identity' } }).catch(
    (error: unknown) => {
      throw explained(error, language);
    },
  );
  if (!response.ok || !response.body) {
    await response.body?.cancel();
    throw new SaidError(
      said('could not fetch the {language} voice ({status})', {
        language,
        status: `${response.status} ${response.statusText}`,
      }),
    );
  }
  await refuseWebPage(response);
  const announced = Number(response.headers.get('content-length')) || 0;
  const report = progressReport(language, announced || approxBytes);
  const partFile = `${file}.part`;
  let bytes = 0;
  try {
    const part = await fs.open(partFile, 'w');
    try {
      for await (const chunk of response.body) {
        await part.appendFile(chunk);
        report((bytes += chunk.length));
        await whileHeld(signal);
      }
    } finally {
      await part.close();
    }
    if (bytes < (announced || leastBytes))
      throw new SaidError(
        said('the {language} voice download stopped early ({bytes} bytes)', { language, bytes }),
      );
    await renameInTime(partFile, file);
  } catch (error) {
    await fs.rm(partFile, { force: true });
    throw explained(error, language);
  }
}
