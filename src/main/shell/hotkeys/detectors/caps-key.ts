// Caps Lock as the agent's key. The system toggles capitals whatever we do, so a press that the agent used is
// followed by a correcting press of our own, whose echoes must not count.
import { anyModifier } from '../events.ts';
import { createAlarm, STUCK_AFTER_MS, type Detector } from './detector.ts';

const TAP_MS = 400;
const ECHO_WINDOW_MS = 150;
const MAX_AWAITED_ECHOES = 4;
const CORRECTION_CEILING_MS = 2000;
const CORRECTION_TAIL_MS = 250;

export interface CapsKeyOptions {
  isListening(): boolean;
  onHoldStart(): void;
  onHoldEnd(): void;
  onTap(): void;
  onStuck(ms: number): void;
  undoToggle(): void;
  onIgnored(reason: string): void;
}

export interface CapsKey extends Detector {
  /** The key events of one press. */
  expectInjected(): void;
  beginCorrection(): void;
  endCorrection(): void;
}

interface Press {
  downAt: number;
  holding: boolean;
}

/** Counts off the key events of our own correcting press. Those that have not come in time are given up. */
class Echoes {
  keyIsDown = false;
  #awaited = 0;
  #until = 0;

  expect(count: number, until: number): void {
    this.#awaited = Math.min(this.#awaited + count, MAX_AWAITED_ECHOES);
    this.#until = until;
  }

  /** Whether an event at this time is one of them. */
  take(at: number): boolean {
    if (at > this.#until) this.#awaited = 0;
    if (this.#awaited === 0) return false;
    this.#awaited--;
    return true;
  }
}

export function createCapsKey(options: CapsKeyOptions): CapsKey {
  const alarm = createAlarm();
  let press: Press | undefined;
  let echoes = new Echoes();
  let correctingUntil = 0;

  const correcting = () => Date.now() < correctingUntil;

  function startHold(held: Press): void {
    if (options.isListening()) return;
    held.holding = true;
    alarm.set(STUCK_AFTER_MS, () => {
      press = undefined;
      options.undoToggle();
      options.onStuck(Date.now() - held.downAt);
    });
    options.onHoldStart();
  }

  function endPress({ downAt, holding }: Press): void {
    press = undefined;
    alarm.clear();
    const duration = Date.now() - downAt;
    if (!holding && duration < STUCK_AFTER_MS && !options.isListening()) {
      return options.onIgnored('a tap with the agent idle — plain Caps Lock, left alone');
    }
    options.undoToggle();
    if (duration >= STUCK_AFTER_MS) options.onStuck(duration);
    else if (holding) options.onHoldEnd();
    else options.onTap();
  }

  return {
    keydown(event) {
      if (anyModifier(event)) return;
      if (correcting()) {
        options.onIgnored('a Caps Lock correction of ours is in flight — this is its echo, not a press');
      } else if (echoes.take(Date.now())) {
        echoes.keyIsDown = true;
      } else if (!press) {
        const started = (press = { downAt: Date.now(), holding: false });
        alarm.set(TAP_MS, () => startHold(started));
      }
    },
    keyup(event) {
      if (anyModifier(event) && !press) return;
      if (correcting()) {
        options.onIgnored('a Caps Lock correction of ours is in flight — this is its echo, not a release');
      } else if (echoes.keyIsDown) {
        echoes.keyIsDown = false;
        echoes.take(Date.now());
      } else if (press) {
        endPress(press);
      }
    },
    expectInjected: () => echoes.expect(2, Date.now() + ECHO_WINDOW_MS),
    beginCorrection: () => void (correctingUntil = Date.now() + CORRECTION_CEILING_MS),
    endCorrection: () => void (correctingUntil = Math.min(correctingUntil, Date.now() + CORRECTION_TAIL_MS)),
    reset() {
      press = undefined;
      echoes = new Echoes();
      correctingUntil = 0;
      alarm.clear();
    },
  };
}
