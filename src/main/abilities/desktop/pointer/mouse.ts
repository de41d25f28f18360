// The mouse as the input library offers it. Every event is announced, so that the global hook does not take it for
// the user's.
import type { Point } from '../../../../shared/geometry/rect.ts';
import { whileInjecting } from '../../../core/input/echo-gate.ts';
import { inputLibrary } from '../../../core/input/input-library.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { dipToPhysical } from './coordinates.ts';
import type { MouseButton, ScrollDirection } from './input-words.ts';

/** On Windows the library hands its amount to the system as it is, where this much is one notch. */
const WHEEL_DELTA = 120;

const WHEEL = { up: 'scrollUp', down: 'scrollDown', left: 'scrollLeft', right: 'scrollRight' } as const;

export interface Mouse {
  /** An immediate jump to a logical point. */
  jumpTo(point: Point): Promise<unknown>;
  press(button: MouseButton): Promise<unknown>;
  release(button: MouseButton): Promise<unknown>;
  click(button: MouseButton, double: boolean): Promise<unknown>;
  scroll(notches: number, direction: ScrollDirection): Promise<unknown>;
}

/** Null where the pointer cannot be driven. */
export async function systemMouse(): Promise<Mouse | null> {
  const library = await inputLibrary();
  if (!library) return null;
  const { mouse, Button } = library;
  mouse.config.autoDelayMs = 0;
  const buttons = { left: Button.LEFT, right: Button.RIGHT, middle: Button.MIDDLE };
  return {
    jumpTo: (point) => whileInjecting({ pointerMoves: true }, () => mouse.setPosition(dipToPhysical(point))),
    press: (button) => whileInjecting({ clicks: 1 }, () => mouse.pressButton(buttons[button])),
    release: (button) => mouse.releaseButton(buttons[button]),
    click: (button, double) =>
      whileInjecting({ clicks: double ? 2 : 1 }, () =>
        mouse[double ? 'doubleClick' : 'click'](buttons[button]),
      ),
    scroll: (notches, direction) => mouse[WHEEL[direction]](isWindows() ? notches * WHEEL_DELTA : notches),
  };
}
