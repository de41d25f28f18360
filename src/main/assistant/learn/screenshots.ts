// Small pictures of the window in front. None is taken of a private window, of a password field, or while a saved
// secret is being typed.
import { platform } from '../../../platform/current.ts';
import type { Picture } from '../../../platform/images.ts';
import { cleanLearnScreenshot, isPrivateLearnContext } from '../../../shared/agent/skills/learn-evidence.ts';
import { sum } from '../../../shared/basics/numbers.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { shouldSendScreenshot } from '../../abilities/credentials/secrets/injection-state.ts';
import { logger } from '../../core/log/logger.ts';
import { getFocusContext } from '../../core/win32/focus.ts';
import { isGoing, publishLearnState, type Recording, session, windowInFront } from './recording.ts';

const log = logger('learn');

const MAX_SCREENSHOTS = 100;
/** Counted as the characters of all data addresses together. */
const MAX_SCREENSHOT_BYTES = 6_000_000;
const MAX_CHARS = 140_000;
const SPACING_MS = 2 * SECOND_MS;
/** What a click opens needs a moment to show. */
const AFTER_CLICK_MS = 900;
const THUMBNAIL = { width: 960, height: 640 };
const FIRST_TRY = { width: 960, quality: 50, maxBytes: 96_000 };
const SECOND_TRY = { width: 720, quality: 40 };

let isCapturing = false;
let lastTriedAt = 0;
let queued: Timer | undefined;

function scaled(picture: Picture, width: number): Picture {
  const { size } = picture;
  return size.width <= width
    ? picture
    : picture.resize({ width, height: Math.max(1, Math.round((size.height * width) / size.width)) });
}

async function jpegOf(picture: Picture): Promise<Buffer> {
  const bytes = await scaled(picture, FIRST_TRY.width).toJpeg(FIRST_TRY.quality);
  return bytes.length <= FIRST_TRY.maxBytes
    ? bytes
    : scaled(picture, SECOND_TRY.width).toJpeg(SECOND_TRY.quality);
}

async function capture(recording: Recording): Promise<void> {
  const front = await windowInFront();
  if (!isGoing(recording) || !front?.hwnd || isPrivateLearnContext(front.process, front.title)) return;
  const focus = await getFocusContext();
  const isSameWindow =
    focus?.process.toLowerCase() === front.process.toLowerCase() && focus.title === front.title;
  if (!focus || focus.isPassword || !isSameWindow) return;

  const sources = await platform().screen.captureSources(['window'], THUMBNAIL);
  const picture = sources.find(({ id }) => id.startsWith(`window:${front.hwnd}:`))?.thumbnail;
  if (!picture?.size.width || !isGoing(recording) || !shouldSendScreenshot()) return;
  const dataUrl = `data:image/jpeg;base64,${(await jpegOf(picture)).toString('base64')}`;
  const { screenshots } = recording;
  const total = sum(screenshots.map((shot) => shot.dataUrl.length)) + dataUrl.length;
  if (dataUrl.length > MAX_CHARS || total > MAX_SCREENSHOT_BYTES || !isGoing(recording)) return;
  const shot = cleanLearnScreenshot({ at: Date.now(), app: front.process, title: front.title, dataUrl });
  if (!shot || screenshots.length >= MAX_SCREENSHOTS) return;
  screenshots.push(shot);
  publishLearnState();
}

export async function captureLearnScreenshot(): Promise<void> {
  const { recording } = session;
  if (!recording || !isGoing(recording) || isCapturing || !shouldSendScreenshot()) return;
  if (recording.screenshots.length >= MAX_SCREENSHOTS || Date.now() - lastTriedAt < SPACING_MS) return;
  lastTriedAt = Date.now();
  isCapturing = true;
  try {
    await capture(recording);
  } catch (error) {
    log.warn(`the active window could not be captured: ${cutText(errorMessage(error), 120)}`);
  } finally {
    isCapturing = false;
  }
}

/** A newer click takes the place of an earlier one. */
export function queueScreenshot(): void {
  clearTimeout(queued);
  const delay = Math.max(AFTER_CLICK_MS, SPACING_MS - (Date.now() - lastTriedAt));
  queued = setTimeout(() => void captureLearnScreenshot(), delay).unref();
}

export function resetScreenshots(): void {
  clearTimeout(queued);
  lastTriedAt = 0;
}
