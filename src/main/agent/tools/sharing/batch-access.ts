// What one batch of steps holds of the machine and of the other surfaces. The run loop calls `take` before each
// step, runs it inside `during`, and calls `release` when the batch is over, however it ended.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { said } from '../../../../shared/language/said.ts';
import { toolUnavailable } from '../../../core/machine/capabilities.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { needsMachine } from '../guards.ts';
import { browserLink } from '../surfaces/desktop-links.ts';
import { isBackgroundTool } from '../surfaces/tool-surfaces.ts';
import { extensionHonoursBackground, laneIsBackground, routeToolCall, type ToolRoute } from './lanes.ts';
import { acquireMachine, machineBusyWith, releaseMachine } from './leases.ts';
import {
  clearForeground,
  clearPresent,
  foregroundReleased,
  screenDone,
  screenPause,
  screenStep,
  takeBackground,
  type Publish,
  type ScreenDesk,
} from './screen-desk.ts';

const WAITING_FOR = {
  screen: said('Waiting for "{holder}" to finish with the screen'),
  browser: said('Waiting for "{holder}" to finish with the browser'),
};

/** Anything but "ok" ends the batch. */
export type Access = 'ok' | 'cancelled' | 'later' | 'busy';

export class BatchAccess {
  readonly #desk: ScreenDesk;
  readonly #publish: Publish;
  readonly #steps: readonly ToolCall[];
  #holdsMachine = false;
  #usedScreen = false;

  constructor(desk: ScreenDesk, publish: Publish, steps: readonly ToolCall[]) {
    this.#desk = desk;
    this.#publish = publish;
    this.#steps = steps;
  }

  /** Waits until the step may run. `boundTab` is the browser tab that the run works in. */
  async take(step: ToolCall, boundTab: number | null = null): Promise<Access> {
    // It only answers that it cannot run here, so nobody is asked for the screen.
    if (toolUnavailable(step.tool)) return 'ok';
    // The machine comes last in the order of leases, so it is never held while waiting for a page.
    if (isBackgroundTool(step.tool)) this.#giveMachineBack();
    const page = await takeBackground(this.#desk, step.tool, step.args);
    if (page) return page;
    return this.#desk.background ? this.#takeInBackground(step, boundTab) : this.#takeInForeground(step);
  }

  /** Runs a step. Input made meanwhile is not mistaken for the person's. */
  async during<T>(work: () => Promise<T>): Promise<T> {
    if (!this.#holdsMachine) return work();
    screenStep(this.#desk, 'start');
    try {
      return await work();
    } finally {
      screenStep(this.#desk, 'end');
    }
  }

  release(): void {
    this.#giveMachineBack();
    this.#desk.lease.releaseAll();
    if (!this.#usedScreen) foregroundReleased(this.#desk, this.#publish);
  }

  get holdsMachine(): boolean {
    return this.#holdsMachine;
  }

  async #takeInBackground(step: ToolCall, boundTab: number | null): Promise<Access> {
    const { lane, lock } = backgroundRoute(step, boundTab);
    if (laneIsBackground(lane)) {
      this.#giveMachineBack();
      return !lock || (await this.#desk.lease.take(lock)) ? 'ok' : 'cancelled';
    }
    if (this.#holdsMachine) return 'ok';

    const acts = lane === 'foreground';
    if (acts) {
      const steps = this.#steps.filter(
        (other) => backgroundRoute(other, boundTab).lane === 'foreground',
      ).length;
      const cleared = await clearForeground(this.#desk, this.#publish, { steps });
      if (cleared !== 'go') return cleared;
    }
    if (!(await this.#takeMachine('screen'))) return 'cancelled';
    const paused = await (acts ? screenPause : clearPresent)(this.#desk, this.#publish);
    if (paused !== 'go') {
      this.#giveMachineBack();
      return paused;
    }
    this.#usedScreen ||= acts;
    return 'ok';
  }

  async #takeInForeground({ tool, args }: ToolCall): Promise<Access> {
    const tabId = FLAGS.parallelTabs ? (args.tabId ?? args.tab ?? args.tabIndex) : null;
    if (!needsMachine(tool, { ...args, tabId })) {
      this.#giveMachineBack();
      return 'ok';
    }
    if (this.#holdsMachine) return 'ok';

    const cleared = await clearForeground(this.#desk, this.#publish);
    if (cleared !== 'go') return cleared;
    if (!(await this.#takeMachine('browser'))) return 'cancelled';
    this.#usedScreen = true;
    this.#publish({ phase: 'acting' });
    return 'ok';
  }

  async #takeMachine(calledThe: keyof typeof WAITING_FOR): Promise<boolean> {
    const holder = machineBusyWith();
    if (holder)
      this.#publish({ phase: 'waiting', status: { ...WAITING_FOR[calledThe], values: { holder } } });
    this.#holdsMachine = await acquireMachine(this.#desk.label, this.#desk.signal);
    return this.#holdsMachine;
  }

  #giveMachineBack(): void {
    if (!this.#holdsMachine) return;
    this.#holdsMachine = false;
    releaseMachine();
    screenDone(this.#desk, this.#publish);
  }
}

/** Whether the person would be asked for their screen before these steps. */
export function asksForScreenAt(
  { background, awayOnly, foregroundCleared, ask }: ScreenDesk,
  steps: readonly ToolCall[],
  boundTab: number | null,
): boolean {
  if (!background || awayOnly || foregroundCleared || !ask) return false;
  return steps.some(
    (step) => !toolUnavailable(step.tool) && backgroundRoute(step, boundTab).lane === 'foreground',
  );
}

function backgroundRoute({ tool, args }: ToolCall, boundTab: number | null): ToolRoute {
  return routeToolCall(tool, args, {
    background: true,
    extensionBackground: extensionHonoursBackground(browserLink.current?.connectedExtension()),
    needsMachine: needsMachine(tool, { ...args, tabId: args.tabId ?? args.tab ?? boundTab }),
    boundTab,
  });
}
