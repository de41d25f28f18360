// The input library in memory, for the fake host: it moves that host's pointer and notes what was pressed.
//
//   vi.mock('../core/input/input-library.ts', () => import('./fake-input.ts'));
import { beforeEach } from 'vitest';
import { pictureOfPixels } from '../../../src/platform/chromium/images.ts';
import type { InputLibrary } from '../../../src/main/core/input/input-library.ts';
import { platform } from '../../../src/platform/current.ts';
import type { Screen } from '../../../src/platform/screen.ts';
import type { Point } from '../../../src/shared/geometry/rect.ts';

const fresh = () => ({
  /** "down left 10,20", "keys control+a" and so on. */
  events: new Array<string>(),
  present: true,
  /** Whether the screen looks different after each event. */
  screenReacts: true,
  /** Where the pointer ends up when it is sent somewhere, in physical pixels. It may throw. */
  landsAt: (point: Point) => point,
});

export const input = fresh();

function noteButton(what: string, button: string): void {
  const { x, y } = platform().screen.pointer();
  input.events.push(`${what} ${button} ${x},${y}`);
}

const library: InputLibrary = {
  async keyToggle(key, edge, modifiers) {
    if (edge === 'down') input.events.push(`keys ${[...modifiers, key].join('+')}`);
  },
  moveMouse(x, y) {
    const { screen } = platform();
    Object.assign(screen, { pointerAt: screen.toLogical(input.landsAt({ x, y })) });
  },
  mouseToggle: noteButton,
  mouseClick: (button, double) => noteButton(double ? 'double' : 'click', button),
  scrollMouse: (right, up) => void input.events.push(`wheel ${right},${up}`),
};

export const inputLibrary = () => (input.present ? library : null);

/** Call it after the host is installed. `activity` counts whatever else the screen reacts to. */
export function useFakeInput(activity = () => 0): void {
  beforeEach(() => {
    Object.assign(input, fresh());
    const captureSources: Screen['captureSources'] = async (_kinds, size) => {
      const grey = input.screenReacts ? ((input.events.length + activity()) * 37) % 256 : 0;
      const pixels = (count: number) =>
        new Uint8ClampedArray(count * 4).map((_, at) => (at % 4 === 3 ? 255 : grey));
      const thumbnail = size ? await pictureOfPixels(pixels(size.width * size.height), size) : null;
      return [{ id: 'screen:1:0', name: 'Entire screen', displayId: 1, thumbnail }];
    };
    Object.assign(platform().screen, { captureSources });
  });
}
