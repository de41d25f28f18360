// What is said in a clip, written under it while it is said.
import { breakCaptionLines, type TimedWord } from '../../../../shared/video/footage/caption-lines.ts';
import { makeBox, setStyles } from '../../drawing/elements.ts';
import { unitsFor } from '../geometry.ts';
import type { TemplateContext } from '../template.ts';
import { fittedText } from '../text.ts';

/** About two lines of a phone's width. */
const LONGEST_LINE = 48;

export interface ClipWords {
  /** For a moment of the clip, in seconds. */
  show(seconds: number): void;
}

export const wordsHeight = (context: TemplateContext) => unitsFor(context, 170, 150, 140);

/** Null where nothing is said between the two moments, in seconds. The rest is where the lines end on the stage. */
export function makeClipWords(
  context: TemplateContext,
  words: readonly TimedWord[],
  { from, to, left, width, bottom }: Record<'from' | 'to' | 'left' | 'width' | 'bottom', number>,
): ClipWords | null {
  const { g, root } = context;
  const heard = words.filter(({ s, e }) => (s + e) / 2000 >= from && (s + e) / 2000 <= to);
  if (heard.length === 0) return null;
  const font = unitsFor(context, 52, 48, 44);
  const height = wordsHeight(context);
  const lines = breakCaptionLines(heard, LONGEST_LINE).map(({ startMs, endMs, text }) => {
    const place = makeBox(root, 'el', {
      left,
      top: bottom - height,
      width,
      height,
      display: 'flex',
      alignItems: 'flex-end',
      justifyContent: 'center',
      zIndex: '4',
    });
    const plate = makeBox(place, '', {
      padding: `${12 * g.u}px ${26 * g.u}px ${14 * g.u}px`,
      borderRadius: 18 * g.u,
      background: 'rgb(0 0 0 / 72%)',
    });
    const line = fittedText(context, plate, text, {
      cls: 't-body',
      slot: 'words',
      width: width - 52 * g.u,
      max: font,
      min: 0.7 * font,
      lines: 2,
      align: 'center',
    });
    setStyles(line, { width: 'auto', maxWidth: width - 52 * g.u, color: 'white' });
    line.dir = 'auto';
    return { place, from: startMs / 1000, to: endMs / 1000 };
  });
  return {
    show(seconds) {
      for (const line of lines)
        line.place.style.visibility = seconds >= line.from && seconds < line.to ? 'inherit' : 'hidden';
    },
  };
}
