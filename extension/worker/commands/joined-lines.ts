// Puts together what a conversation shows while it is scrolled up. It holds only a few messages at a time, and the same
// words may have been written often, so where a line stood decides which of several equal ones it is.
import type { ScreenLine } from '../../page/chats/conversation.ts';

const SLACK_PX = 8;

function isSame(one: ScreenLine, other: ScreenLine): boolean {
  if (one.id || other.id) return one.id === other.id;
  return (['day', 'out', 'from', 'text', 'time'] as const).every((key) => one[key] === other[key]);
}

/** How many lines at the end of `screen` are the first ones known; 0 when the two do not meet. */
function overlapOf(screen: readonly ScreenLine[], known: readonly ScreenLine[], shift: number): number {
  const lengths = Array.from({ length: Math.min(screen.length, known.length) }, (_, at) => at + 1);
  const possible = lengths
    .toReversed()
    .filter((length) => screen.slice(-length).every((line, at) => known[at] && isSame(line, known[at])));
  const inPlace = possible.find((length) => {
    const [now, before] = [screen.at(-length), known[0]];
    return now && before && Math.abs(now.y - before.y - shift) <= SLACK_PX;
  });
  return inPlace ?? possible[0] ?? 0;
}

/** `shift` is how far the lines have moved down since the last screen. `meets` is false when some may be missing. */
export function joinAbove(
  screen: readonly ScreenLine[],
  known: readonly ScreenLine[],
  shift: number,
): { lines: ScreenLine[]; meets: boolean } {
  const overlap = overlapOf(screen, known, shift);
  return { lines: [...screen, ...known.slice(overlap)], meets: overlap > 0 || screen.length === 0 };
}
