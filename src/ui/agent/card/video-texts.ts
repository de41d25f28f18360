// What the export of a video says of itself, as the card shows it.
import type { Translate } from '../../kit/language/phrase.ts';

const DRAWING = /^Drawing frame (\d+) of (\d+)(?:, about (?:(\d+) min )?(\d+) s left)?$/;
const WITH_PERCENT = /^(.+) · (\d+%)$/;

export function videoMessage(message: string, t: Translate): string {
  const [, frame, total, minutes, seconds] = DRAWING.exec(message) ?? [];
  if (!frame || !total) return t(message);
  const drawing = t('Drawing frame {frame} of {total}', { frame, total });
  if (!seconds) return drawing;
  const left = minutes
    ? t('about {minutes} min {seconds} s left', { minutes, seconds })
    : t('about {seconds} s left', { seconds });
  return `${drawing} · ${left}`;
}

/** The status of an export's run: its message, and how far it is. Undefined for any other line. */
export function videoStatusLine(line: string, t: Translate): string | undefined {
  const [, message, percent] = WITH_PERCENT.exec(line) ?? [];
  return message && `${videoMessage(message, t)} · ${percent}`;
}
