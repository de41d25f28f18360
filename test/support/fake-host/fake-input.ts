// The input library in memory, for the fake host: it moves that host's pointer and notes what was pressed.
//
//   vi.mock('../core/input/input-library.ts', () => import('./fake-input.ts'));
import { beforeEach } from 'vitest';
import { pictureOfPixels } from '../../../src/platform/chromium/images.ts';
import { platform } from '../../../src/platform/current.ts';
import type { Screen } from '../../../src/platform/screen.ts';
import type { Point } from '../../../src/shared/geometry/rect.ts';

const KEY_NAMES = ['LeftSuper', 'LeftControl', 'LeftShift', 'Tab', 'Left', 'Right', 'A', 'D', 'V', 'F1'];

const fresh = () => ({
  /** "down left 10,20", "keys LeftControl+A" and so on. */
  events: new Array<string>(),
  present: true,
  /** Whether the screen looks different after each event. */
  screenReacts: true,
  /** Where the pointer ends up when it is sent somewhere, in physical pixels. It may throw. */
  landsAt: (point: Point) => point,
});

export const input = fresh();

async function note(event: string): Promise<void> {
  input.events.push(event);
}

function noteButton(what: string) {
  return (button: string) => {
    const { x, y } = platform().screen.pointer();
    return note(`${what} ${button} ${x},${y}`);
  };
}

const keyboard = {
  type: (text: string) => note(`type ${text}`),
  pressKey: (...keys: number[]) => note(`keys ${keys.map((code) => KEY_NAMES[code]).join('+')}`),
  releaseKey: async () => {},
};

const library = {
  Button: { LEFT: 'left', RIGHT: 'right', MIDDLE: 'middle' },
  Key: Object.fromEntries(KEY_NAMES.map((name, code) => [name, code])),
  keyboard,
  providerRegistry: { getKeyboard: () => keyboard },
  mouse: {
    config: {},
    async setPosition(point: Point) {
      const { screen } = platform();
      Object.assign(screen, { pointerAt: screen.toLogical(input.landsAt(point)) });
    },
    pressButton: noteButton('down'),
    releaseButton: noteButton('up'),
    click: noteButton('click'),
    doubleClick: noteButton('double'),
    scrollDown: (amount: number) => note(`wheel down ${amount}`),
    scrollLeft: (amount: number) => note(`wheel left ${amount}`),
  },
};

export const inputLibrary = async () => (input.present ? library : null);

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
