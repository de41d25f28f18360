// Names what a plan wanted to show and the video does not, whichever check or limit took it out.
import { normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { TEMPLATE_DEFS } from '../../../../shared/video/scenes/templates.ts';
import type { Storyboard, StoryboardScene } from '../../../../shared/video/storyboard.ts';
import type { Timeline } from '../../../../shared/video/timeline.ts';
import type { RewriteRequest } from '../checks/wording.ts';
import { leaves } from '../storyboard/leaves.ts';

const LONGEST = 60;
const MOST_NAMED = 6;
/** A text that was reworded keeps about as many of its words, and all of its numbers. */
const KEPT_SHARE = 0.5;
const HAS_DIGIT = /\d/;
const SHOWN_KINDS: ReadonlySet<string> = new Set(['text', 'number', 'int']);

/** What belongs together on the screen: an item of a list, or what stands outside of the lists. */
interface Passage {
  sceneId: string;
  text: string;
  /** As the requests for rewording name its texts. */
  keys: string[];
}

type Shown = Pick<StoryboardScene, 'id' | 't'> & { slots: object };

export function passagesOf(scene: Shown): Passage[] {
  const shown = leaves(scene).filter(({ spec }) => SHOWN_KINDS.has(spec.kind));
  // When a clip begins and ends is not shown.
  const read = scene.t === 'clip' ? shown.filter(({ spec }) => spec.kind === 'text') : shown;
  const items = Map.groupBy(read, ({ path }) =>
    TEMPLATE_DEFS[scene.t].isWhole ? '' : path.slice(0, path.findIndex(Number.isInteger) + 1).join('.'),
  );
  return [...items.values()].map((parts) => ({
    sceneId: scene.id,
    text: parts.map(({ value }) => String(value)).join(' '),
    keys: parts.map(({ path }) => [scene.id, ...path].join('.')),
  }));
}

const wordsOf = (text: string) => new Set(normalizeForMatch(text).split(' ').filter(Boolean));

export function leftOut(
  planned: { scenes: readonly Shown[] },
  made: Pick<Storyboard, 'scenes'>,
  { scenes: laid }: Pick<Timeline, 'scenes'>,
  rewrites: readonly RewriteRequest[] = [],
): string[] {
  const inTime = new Set(laid.map(({ id }) => id));
  const shown = made.scenes.filter(({ id }) => inTime.has(id));
  const ids = new Set(shown.map(({ id }) => id));
  const reworded = new Set(rewrites.filter(({ sceneId }) => ids.has(sceneId)).map(({ key }) => key));
  const kept = shown.map((scene) =>
    wordsOf(
      passagesOf(scene)
        .map(({ text }) => text)
        .join(' '),
    ),
  );
  const isKept = ({ text, keys }: Passage) => {
    const words = [...wordsOf(text)];
    const isThere = (there: ReadonlySet<string>) =>
      words.every((word) => there.has(word) || !HAS_DIGIT.test(word)) &&
      words.filter((word) => there.has(word)).length >= KEPT_SHARE * words.length;
    return keys.some((key) => reworded.has(key)) || kept.some(isThere);
  };
  const lost = planned.scenes.flatMap(passagesOf).filter((passage) => !isKept(passage));
  return [...new Set(lost.map(({ text }) => cutText(text, LONGEST)))].slice(0, MOST_NAMED);
}

/** For whoever tells the user about the video; empty when everything is there. */
export function leftOutNote(texts: readonly string[]): string {
  if (texts.length === 0) return '';
  const named = texts.map((text) => `"${text}"`).join(', ');
  return ` Not in the video, since nothing it is made from says so or the plan had no room for it: ${named}. Tell the user.`;
}

/** The same for what no scene can show. */
export function notDoneNote(wishes: readonly string[] = []): string {
  return wishes.length > 0 ? ` Not done: ${wishes.join('; ')}. Tell the user.` : '';
}
