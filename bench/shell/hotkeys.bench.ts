// What a hook event costs when it is nobody's: every key and pointer move of the desktop pays this.
import { startHotkeys, stopHotkeys } from '../../src/main/shell/hotkeys/register.ts';
import { nameToKeycode } from '../../src/main/shell/hotkeys/key-codes.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { FakeHook } from '../../test/support/dictation/keyboard.ts';
import { percentile, timeRuns, type Benchmark } from '../measure.ts';

const EVENTS = 50_000;
const GOAL_MS = 0.2;

/** With the two letters that are watched for a hold, and Ctrl. */
const TYPED = ['t', 'h', 'e', 'space', 'c', 'a', 'x', 'ctrl', 'enter'];

const hotkeys: Benchmark = async () => {
  const { remove } = installFakeHost();
  const hook = new FakeHook();
  startHotkeys(hook);
  const keystrokes = TYPED.flatMap((key) => {
    const event = {
      keycode: nameToKeycode(key),
      ctrlKey: false,
      altKey: false,
      shiftKey: false,
      metaKey: false,
    };
    return [() => hook.emit('keydown', event), () => hook.emit('keyup', event)];
  });
  let count = 0;
  const keys = await timeRuns(EVENTS, () => keystrokes[count++ % keystrokes.length]?.());
  const moves = await timeRuns(EVENTS, () => hook.emit('mousemove', { x: count++ % 1920, y: 300 }));
  stopHotkeys();
  remove();
  return [
    { name: 'key event that triggers nothing, p99', value: percentile(keys, 99), unit: 'ms', goal: GOAL_MS },
    { name: 'pointer move, p99', value: percentile(moves, 99), unit: 'ms', goal: GOAL_MS },
  ];
};

export default hotkeys;
