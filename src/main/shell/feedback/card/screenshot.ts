// The picture of the main window that the user can attach to a report. No other window is ever captured.
import { randomUUID } from 'node:crypto';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { call } from '../../../core/account/api-call.ts';
import { logger } from '../../../core/log/logger.ts';
import { visibleMainWindow } from '../../../core/windows/main-window.ts';

const log = logger('feedback');

const MAX_WIDTH = 1600;
const JPEG_QUALITY = 80;
const UPLOAD_TIMEOUT_MS = 15_000;

async function capture(): Promise<Buffer | undefined> {
  try {
    const picture = await visibleMainWindow()?.capture();
    if (!picture) return undefined;
    const { width, height } = picture.size;
    const fitted =
      width > MAX_WIDTH
        ? picture.resize({ width: MAX_WIDTH, height: Math.round((height * MAX_WIDTH) / width) })
        : picture;
    return await fitted.toJpeg(JPEG_QUALITY);
  } catch (error) {
    log.warn('could not capture the window:', error);
    return undefined;
  }
}

async function upload(id: string, jpeg: Buffer): Promise<boolean> {
  const headers = { 'content-type': 'image/jpeg', 'x-dorvane-id': id };
  try {
    const response = await call(
      '/api/feedback/screenshot',
      { method: 'POST', headers, body: new Uint8Array(jpeg) },
      UPLOAD_TIMEOUT_MS,
    );
    if (!response.ok) log.warn(`screenshot upload refused: ${response.status}`);
    return response.ok;
  } catch (error) {
    log.warn('screenshot upload failed:', errorMessage(error));
    return false;
  }
}

/** The id under which the server has it; undefined when it could not be taken or sent. */
export async function sendScreenshot(): Promise<string | undefined> {
  const jpeg = await capture();
  const id = randomUUID();
  return jpeg?.length && (await upload(id, jpeg)) ? id : undefined;
}
