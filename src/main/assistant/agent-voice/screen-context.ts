// What was under the pointer when a new request began, so that "this" has something to mean.
import { platform } from '../../../platform/current.ts';
import type { AgentImage } from '../../../shared/agent/action.ts';
import type { FocusContext } from '../../../shared/focus/focus-context.ts';
import type { Point } from '../../../shared/geometry/rect.ts';
import { withoutSecrets } from '../../core/files/secret-text.ts';
import { logger } from '../../core/log/logger.ts';
import { getPointerTarget, type PointerTarget } from '../../core/win32/controls.ts';
import { getFocusContext } from '../../core/win32/focus.ts';
import { captureAroundPointer, captureScreen } from '../../abilities/desktop/screen/capture.ts';
import type { ScreenContext } from '../../agent/loop/task.ts';
import { pointsAtSomething } from './pointing-words.ts';

const log = logger('screen');

const ELEMENTS_NAMED = 5;
const INSTRUCTION =
  'If the request says "this", "that", "it", "her", "him", "this one" or similar with nothing else to refer to, it means the thing at that cursor position. Answer about that first and treat the rest of the screen as background. Everything you need is very often already here — read it before reaching for a tool.';

export interface SeenScreen {
  /** It is what the person asks about, whatever their words. */
  isAskedAbout: boolean;
  point: Point;
  target: Omit<PointerTarget, 'point'> | null;
  focus: Pick<FocusContext, 'title' | 'process'> | null;
  image?: AgentImage;
  closeUp?: AgentImage;
}

/** Each opening has a holder of its own, so that a capture which ends late cannot reach a later request. */
let pendingScreen: { seen?: SeenScreen } = {};

function elementLines(target: SeenScreen['target'], isPictured: boolean): string[] {
  const named = (target?.chain ?? []).filter(({ name, value }) => name || value).slice(0, ELEMENTS_NAMED);
  if (named.length === 0)
    return isPictured ? ['Nothing under the pointer could be named — go by the close-up.'] : [];
  return [
    'Under the pointer, innermost first:',
    ...named.map(
      ({ role, name, value }) => `  - ${role} "${name}"${value ? ` = ${JSON.stringify(value)}` : ''}`,
    ),
  ];
}

/**
 * What a request is told of the place that the pointer was on. Its pictures go along for the key that asks about the
 * screen, and with words that may speak of something there; in a conversation "that" can also mean what was said before.
 * Where nothing was found, there is nothing to tell.
 */
export function screenFor(words: string, seen: SeenScreen): ScreenContext | null {
  const { point, target, focus, isAskedAbout } = seen;
  const points = isAskedAbout || pointsAtSomething(words);
  const { image, closeUp }: Partial<SeenScreen> = points ? seen : {};
  const found = elementLines(target, closeUp !== undefined);
  if (found.length === 0 && !(isAskedAbout && image)) return null;
  const window = target?.window || focus?.title;
  const app = target?.process || focus?.process;
  const lines = [
    'What the mouse pointer was on when they spoke:',
    window && `Window: ${window}`,
    app && `App: ${app}`,
    `Cursor at ${Math.round(point.x)},${Math.round(point.y)} when the key was pressed.`,
    ...found,
    points && INSTRUCTION,
    closeUp &&
      'Two pictures follow: a close-up of what is around the cursor, then the whole screen for context.',
  ];
  return {
    summary: withoutSecrets(lines.filter(Boolean).join('\n')),
    ...(isAskedAbout && { isAskedAbout }),
    ...(image && { image }),
    ...(closeUp && { closeUp }),
  };
}

const orNothing = <T>(work: Promise<T>) => work.catch(() => null);

export async function captureScreenContext(isAskedAbout = false): Promise<void> {
  const holder = pendingScreen;
  const point = platform().screen.pointer();
  const [target, focus, screen] = await Promise.all([
    orNothing(getPointerTarget()),
    orNothing(getFocusContext()),
    orNothing(captureScreen()),
  ]);
  const crop = screen ? await orNothing(captureAroundPointer(point)) : null;
  holder.seen = {
    isAskedAbout,
    point,
    target,
    focus,
    ...(screen && { image: { dataUrl: screen, detail: 'high' } }),
    ...(crop && { closeUp: { dataUrl: crop.dataUrl, detail: 'high' } }),
  };
  const closeUp = crop ? ` and a ${crop.box.width}x${crop.box.height} close-up` : '';
  log.info(
    `captured what is at ${point.x},${point.y}${screen ? ' with a screenshot' : ' (no screenshot)'}${closeUp}`,
  );
}

/** At most once for each capture. */
export function takePendingScreen(): SeenScreen | null {
  const { seen = null } = pendingScreen;
  pendingScreen = {};
  return seen;
}
