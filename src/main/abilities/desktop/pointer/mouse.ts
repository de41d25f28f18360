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

/** How far the wheel turns to the right and up. */
const WHEEL = { up: [0, 1], down: [0, -1], left: [-1, 0], right: [1, 0] } as const;

export interface Mouse {
  /** An immediate jump to a logical point. */
  jumpTo(point: Point): Promise<unknown>;
  press(button: MouseButton): Promise<unknown>;
  release(button: MouseButton): Promise<unknown>;
  click(button: MouseButton, double: boolean): Promise<unknown>;
  scroll(notches: number, direction: ScrollDirection): Promise<unknown>;
}

/** Null where the pointer cannot be driven. */
export function systemMouse(): Mouse | null {
  const library = inputLibrary();
  if (!library) return null;
  return {
    jumpTo: (point) =>
      whileInjecting({ pointerMoves: true }, async () => {
        const { x, y } = dipToPhysical(point);
        library.moveMouse(x, y);
      }),
    press: (button) => whileInjecting({ clicks: 1 }, async () => library.mouseToggle('down', button)),
    release: async (button) => library.mouseToggle('up', button),
    click: (button, double) =>
      whileInjecting({ clicks: double ? 2 : 1 }, async () => library.mouseClick(button, double)),
    async scroll(notches, direction) {
      const amount = isWindows() ? notches * WHEEL_DELTA : notches;
      const [right, up] = WHEEL[direction];
      library.scrollMouse(right * amount, up * amount);
    },
  };
}
