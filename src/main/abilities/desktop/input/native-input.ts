// The real pointer and keyboard on behalf of one page task: at a person's pace, only where the site's policy allows
// it, and with one line of telemetry for each action. No action throws, and none is retried.
import { sleep } from '../../../../shared/basics/time.ts';
import type { ScreenBox } from '../../../../shared/focus/focus-context.ts';
import type { Point } from '../../../../shared/geometry/rect.ts';
import { holdModifiers } from '../../../core/win32/keys.ts';
import { throughOwnChrome } from '../../../shell/panels/floating/mouse.ts';
import { randomBetween } from '../pointer/approach.ts';
import { cursorPosition, isOnScreen, pointText } from '../pointer/coordinates.ts';
import {
  approachPoint,
  clickAt,
  clickRect,
  cursorAvailable,
  dragAlong,
  NO_POINTER,
  scrollBy,
  type ClickOptions,
  type PressOptions,
} from '../pointer/cursor.ts';
import { planDrag } from '../pointer/drag-plan.ts';
import type { InputOutcome } from '../pointer/held-input.ts';
import type { ScrollDirection } from '../pointer/input-words.ts';
import { pressChord, typeSlowly } from './keyboard.ts';
import { holdsBefore, type Latency } from './timing.ts';

const WAIT_POLL_MS = 100;

interface PageTask {
  taskId: string;
  url: string;
  /** A short description of the page when the task began. */
  pageState: string;
}

/** The site policy and the input telemetry, which belong to the browser. */
export interface PageRules<Mode extends string = string> {
  getSitePolicy(url: string): { domain: string; mode: Mode };
  shouldUseNativeInput(url: string): boolean;
  startAction(context: {
    taskId: string;
    action: string;
    target: string;
    domain: string;
    sitePolicy: Mode;
    pageState: string;
    latency: Partial<Latency>;
  }): string;
  endAction(token: string, success: boolean, error: string | undefined, recoveryCount: number): void;
}

interface Outcome extends InputOutcome {
  landed?: Point;
}

export interface NativeInputResult extends Outcome {
  durationMs: number;
}

/** An action that gives nothing has succeeded. */
type Perform = () => Promise<Outcome | void>;

export class NativeInput {
  readonly #task: PageTask;
  readonly #rules: PageRules;
  /** The failures since the last success. */
  #recoveryCount = 0;

  constructor(task: PageTask, rules: PageRules) {
    this.#task = task;
    this.#rules = rules;
  }

  readonly getPosition = cursorPosition;
  readonly isOnScreen = isOnScreen;

  resetRecovery(): void {
    this.#recoveryCount = 0;
  }

  moveTo(point: Point): Promise<NativeInputResult> {
    return this.#gated('move', pointText(point), async () => {
      if (!(await cursorAvailable())) return { ok: false, error: NO_POINTER };
      await approachPoint(point);
      await sleep(randomBetween(100, 250));
      return { ok: true, landed: cursorPosition() };
    });
  }

  click(point: Point, options: ClickOptions = {}): Promise<NativeInputResult> {
    return this.#gated('click', pointText(point), async () => {
      await approachPoint(point);
      await sleep(randomBetween(100, 300));
      return throughOwnChrome([point], () => clickAt(point, options));
    });
  }

  clickRect(rect: ScreenBox, options: ClickOptions = {}): Promise<NativeInputResult> {
    return this.#gated('clickRect', [rect.x, rect.y, rect.w, rect.h].join(','), () =>
      clickRect(rect, options),
    );
  }

  drag(from: Point, to: Point, options: PressOptions = {}): Promise<NativeInputResult> {
    const route = `${pointText(from)} -> ${pointText(to)}`;
    return this.#gated('drag', route, () =>
      throughOwnChrome([from, to], () => dragAlong(from, planDrag(from, to), options)),
    );
  }

  scroll(amount: number, direction: ScrollDirection = 'down'): Promise<NativeInputResult> {
    return this.#gated('scroll', `${direction} ${amount}`, async () =>
      (await throughOwnChrome([cursorPosition()], () => scrollBy(amount, direction)))
        ? { ok: true }
        : { ok: false, error: 'Scroll failed' },
    );
  }

  /** Only the length of the text is recorded. */
  type(text: string): Promise<NativeInputResult> {
    return this.#gated('type', String(text.length), () => typeSlowly(text));
  }

  press(keys: string): Promise<NativeInputResult> {
    return this.#gated('press', keys, () => pressChord(keys));
  }

  withModifiers(modifiers: readonly string[], action: () => Promise<unknown>): Promise<NativeInputResult> {
    const combo = modifiers.join('+');
    return this.#gated('withModifiers', combo, async () => {
      try {
        if (!(await holdModifiers(modifiers, true))) throw new Error(`Could not hold modifiers: ${combo}`);
        await action();
      } finally {
        await holdModifiers(modifiers, false);
      }
    });
  }

  /** Sends no input, so the site's policy has no say. */
  async waitFor(condition: () => Promise<boolean>, timeoutMs = 10_000): Promise<NativeInputResult> {
    const result = await this.#recorded('waitFor', 'condition', async () =>
      (await holdsBefore(Date.now() + timeoutMs, condition, WAIT_POLL_MS))
        ? { ok: true }
        : { ok: false, error: 'Timeout' },
    );
    return result.error === 'Timeout' ? { ...result, error: 'Timeout waiting for condition' } : result;
  }

  async #gated(action: string, target: string, perform: Perform): Promise<NativeInputResult> {
    if (this.#rules.shouldUseNativeInput(this.#task.url)) return this.#recorded(action, target, perform);
    return { ok: false, error: 'Native input disabled by site policy', durationMs: 0 };
  }

  async #recorded(action: string, target: string, perform: Perform): Promise<NativeInputResult> {
    const { taskId, url, pageState } = this.#task;
    const { domain, mode } = this.#rules.getSitePolicy(url);
    const token = this.#rules.startAction({
      taskId,
      action,
      target,
      domain,
      sitePolicy: mode,
      pageState,
      latency: {},
    });
    const startedAt = Date.now();
    const outcome: Outcome = (await perform().catch((error: unknown) => ({
      ok: false,
      error: String(error),
    }))) ?? {
      ok: true,
    };
    if (!outcome.ok) this.#recoveryCount++;
    this.#rules.endAction(token, outcome.ok, outcome.error, this.#recoveryCount);
    if (outcome.ok) this.resetRecovery();
    return { ...outcome, durationMs: Date.now() - startedAt };
  }
}

export function createNativeInput<Mode extends string>(
  taskId: string,
  url: string,
  pageState: string,
  rules: PageRules<Mode>,
): NativeInput {
  return new NativeInput({ taskId, url, pageState }, rules);
}
