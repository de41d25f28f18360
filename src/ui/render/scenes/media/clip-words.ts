// What is said in a clip, written under it while it is said, and never on it, because there may be a face.
import { breakCaptionLines, type TimedWord } from '../../../../shared/video/footage/caption-lines.ts';
import { makeBox, setStyles } from '../../drawing/elements.ts';
import { unitsFor } from '../geometry.ts';
import type { TemplateContext } from '../template.ts';
import { fittedText } from '../text.ts';

/** About two lines of a phone's width. */
const LONGEST_LINE = 48;
/** Beside an upright clip the column is narrow. */
const MOST_LINES = 4;

export interface ClipWords {
  /** For a moment of the clip, in seconds. */
  show(seconds: number): void;
}

/** Null where nothing is said between the two moments, in seconds. Its lines take turns in one place of the column. */
export function makeClipWords(
  context: TemplateContext,
  column: HTMLElement,
  words: readonly TimedWord[],
  {
    from,
    to,
    width,
    align,
    scale,
  }: { from: number; to: number; width: number; align: 'start' | 'center'; scale: number },
): ClipWords | null {
  const heard = words.filter(({ s, e }) => (s + e) / 2000 >= from && (s + e) / 2000 <= to);
  if (heard.length === 0) return null;
  const font = unitsFor(context, 64, 60, 54) * scale;
  const place = makeBox(column, '', { position: 'relative', flex: 'none', width });
  const lines = breakCaptionLines(heard, LONGEST_LINE).map(({ startMs, endMs, text }) => {
    const line = fittedText(context, place, text, {
      cls: 't-body',
      slot: 'words',
      width,
      max: font,
      min: 0.7 * font,
      lines: MOST_LINES,
      align,
    });
    const height = line.offsetHeight;
    // It may be said in another language than the video's.
    line.dir = 'auto';
    const side = context.rtl ? 'right' : 'left';
    setStyles(line, { position: 'absolute', top: 0, [side]: 0, textAlign: align === 'start' ? side : align });
    return { place: line, height, from: startMs / 1000, to: endMs / 1000 };
  });
  place.style.height = `${Math.max(...lines.map(({ height }) => height))}px`;
  return {
    show(seconds) {
      for (const line of lines)
        line.place.style.visibility = seconds >= line.from && seconds < line.to ? 'inherit' : 'hidden';
    },
  };
}
