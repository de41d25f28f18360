// Brings a file that the user sent to this computer.
import { mkdir } from 'node:fs/promises';
import { join } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { nameFrom, writeUnderFreeName } from '../../../abilities/files/free-name.ts';
import { call as callApi } from '../../../core/account/api-call.ts';
import { knownFolder } from '../../../core/files/known-folders.ts';
import { logger } from '../../../core/log/logger.ts';
import { jsonRequest } from '../../../core/net/answers.ts';
import { extensionFor } from '../routing/files.ts';
import type { TelegramMessage } from '../routing/message.ts';

const log = logger('telegram');

const DOWNLOAD_TIMEOUT_MS = 90 * SECOND_MS;
const RECORDING = /\.(?:mp4|m4a|mp3|wav)$/i;

function nameOf({ kind, at, file }: TelegramMessage): string {
  const { name = '', mime = '' } = file ?? {};
  const ending = kind === 'voice' && !RECORDING.test(name) ? '.ogg' : extensionFor(kind, name, mime);
  const moment = at.slice(0, 'YYYY-MM-DDTHH:MM:SS'.length).replace(/[:T]/g, '-');
  return (nameFrom(name.replace(/\.[a-z\d]{1,8}$/i, '')) || `${kind}-${moment}`) + ending;
}

/** Null when it could not be fetched or saved. */
export async function download(message: TelegramMessage): Promise<string | null> {
  if (!message.file) return null;
  try {
    const request = jsonRequest({ fileId: message.file.id });
    const response = await callApi('/api/telegram/file', request, DOWNLOAD_TIMEOUT_MS);
    if (!response.ok) return null;
    const bytes = await response.bytes();
    const folder = join(knownFolder('downloads'), 'Dorvane from Telegram');
    await mkdir(folder, { recursive: true });
    return await writeUnderFreeName(join(folder, nameOf(message)), bytes);
  } catch (error) {
    log.warn('could not download a file:', errorMessage(error));
    return null;
  }
}
