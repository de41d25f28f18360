// What was under the pointer when a new request began, so that "this" has something to mean.
import { platform } from '../../../platform/current.ts';
import type { FocusContext } from '../../../shared/focus/focus-context.ts';
import type { Point } from '../../../shared/geometry/rect.ts';
import { logger } from '../../core/log/logger.ts';
import { getPointerTarget, type PointerTarget } from '../../core/win32/controls.ts';
import { getFocusContext } from '../../core/win32/focus.ts';
import { captureAroundPointer, captureScreen } from '../../abilities/desktop/screen/capture.ts';
import type { ScreenContext } from '../../agent/loop/task.ts';

const log = logger('screen');

const ELEMENTS_NAMED = 5;
const INSTRUCTION =
  'If the request says "this", "that", "it", "her", "him", "this one" or similar with nothing else to refer to, it means the thing at that cursor position. Answer about that first and treat the rest of the screen as background. Everything you need is very often already here — read it before reaching for a tool.';

/** What is there is always told. A picture of the whole screen goes only with words that speak of something on it. */
export interface SeenScreen {
  told: ScreenContext;
  shown: ScreenContext;
}

/** Each opening has a holder of its own, so that a capture which ends late cannot reach a later request. */
let pendingScreen: { seen?: SeenScreen } = {};

function elementLines(chain: PointerTarget['chain'] = [], hasCloseUp = false): string[] {
  const named = chain.filter(({ name, value }) => name || value).slice(0, ELEMENTS_NAMED);
  if (named.length === 0)
    return [`Nothing under the pointer could be named${hasCloseUp ? ' — go by the close-up' : ''}.`];
  return [
    'Under the pointer, innermost first:',
    ...named.map(
      ({ role, name, value }) => `  - ${role} "${name}"${value ? ` = ${JSON.stringify(value)}` : ''}`,
    ),
  ];
}

export function describePointer(
  target: Omit<PointerTarget, 'point'> | null,
  focus: Pick<FocusContext, 'title' | 'process'> | null,
  point: Point,
  hasCloseUp: boolean,
): string {
  const window = target?.window || focus?.title;
  const app = target?.process || focus?.process;
  const lines = [
    window && `Window: ${window}`,
    app && `App: ${app}`,
    `Cursor at ${Math.round(point.x)},${Math.round(point.y)} when the key was pressed.`,
    ...elementLines(target?.chain, hasCloseUp),
    INSTRUCTION,
    hasCloseUp &&
      'Two pictures follow: a close-up of what is around the cursor, then the whole screen for context.',
  ];
  return lines.filter(Boolean).join('\n');
}

const orNothing = <T>(work: Promise<T>) => work.catch(() => null);

export async function captureScreenContext(): Promise<void> {
  const holder = pendingScreen;
  const point = platform().screen.pointer();
  const [target, focus, screen] = await Promise.all([
    orNothing(getPointerTarget()),
    orNothing(getFocusContext()),
    orNothing(captureScreen()),
  ]);
  const crop = screen ? await orNothing(captureAroundPointer(point)) : null;
  holder.seen = {
    told: { summary: describePointer(target, focus, point, false) },
    shown: {
      summary: describePointer(target, focus, point, crop !== null),
      ...(screen && { image: { dataUrl: screen, detail: 'high' } }),
      ...(crop && { closeUp: { dataUrl: crop.dataUrl, detail: 'high' } }),
    },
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
