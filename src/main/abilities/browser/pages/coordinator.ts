// Carries out one task's actions on a page, each with the real pointer and keyboard or through the helper, as the
// policy of the site that the tab is on at that moment says.
import { asList, asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import type { Point } from '../../../../shared/geometry/rect.ts';
import { backgroundWork } from '../../../agent/tools/sharing/background-work.ts';
import { logger } from '../../../core/log/logger.ts';
import {
  createNativeInput,
  type NativeInput,
  type NativeInputResult,
} from '../../desktop/input/native-input.ts';
import { isOnScreen } from '../../desktop/pointer/coordinates.ts';
import type { ScrollDirection } from '../../desktop/pointer/input-words.ts';
import { browserCommand } from '../bridge/commands.ts';
import { endAction, startAction } from '../policy/input-telemetry.ts';
import {
  checkAutomationAllowed,
  extractDomain,
  getSitePolicy,
  shouldUseExtension,
  shouldUseNativeInput,
} from '../policy/site-policy.ts';
import { aimOnDesktop, locate, presentTab } from './locate.ts';

const log = logger('dorvane');

const PAGE_RULES = { getSitePolicy, shouldUseNativeInput, startAction, endAction };
const FOCUS_AFTER_CLICK_MS = 100;
const TAB_OPENS_MS = 250;
const NAVIGATE_MS = 45_000;
const WAIT_MS = 15_000;

export interface CoordinatorOptions {
  taskId: string;
  /** Where the task began. */
  url: string;
  /** A few words on the page, for the input telemetry. */
  pageState: string;
}

export type ElementTarget = { ref?: number; text?: string; role?: string; selector?: string; tabId?: number };
/** `target` is a field's label. */
type FieldTarget = { ref?: number; selector?: string; target?: string; tabId?: number };
/** `x` and `y` together are a point on the desktop. */
type DragEnd = ElementTarget & Partial<Point>;

interface Outcome {
  ok: boolean;
  error?: string;
  method: 'native' | 'extension' | 'none';
  data?: unknown;
  /** Nothing may be done in this tab, by any means. */
  refused?: boolean;
}

export interface CoordinatorResult extends Outcome {
  durationMs: number;
}

/** The means that an action may use. */
interface Means {
  native: NativeInput | null;
  extension: boolean;
}

function none(error: string): Outcome {
  return { ok: false, error, method: 'none' };
}

function natively({ ok, error }: NativeInputResult, data?: unknown): Outcome {
  return { ok, error, method: 'native', data };
}

async function throughExtension(name: string, params: UnknownRecord, timeoutMs?: number): Promise<Outcome> {
  const { ok, error, result } = await browserCommand(name, params, timeoutMs);
  return { ok, error: ok ? undefined : error, method: 'extension', data: result };
}

async function timed(action: Promise<Outcome>): Promise<CoordinatorResult> {
  const startedAt = Date.now();
  return { ...(await action), durationMs: Date.now() - startedAt };
}

async function desktopPointOf(
  target: ElementTarget,
): Promise<{ point: Point; name: string; isLink: boolean } | null> {
  const { location } = await locate(target);
  const aim = location && aimOnDesktop(location);
  return location && aim?.ok ? { point: aim.point, name: location.name, isLink: location.isLink } : null;
}

async function tabsBesides(known: readonly unknown[]): Promise<UnknownRecord[]> {
  const { result } = await browserCommand('tabs.list');
  return asList(result)
    .map(asRecord)
    .filter(({ tabId }) => !known.includes(tabId));
}

function refusalOn(url: string): string | null {
  const verdict = checkAutomationAllowed(url);
  return verdict.allowed ? null : verdict.reason;
}

/** Why a click in a tab would come to nothing: there is no such tab, or the policy of its site. */
export async function clickRefusal(tabId: number | undefined): Promise<string | null> {
  const tab = await presentTab(tabId);
  return tab.ok ? refusalOn(tab.url) : tab.error;
}

export class DorvaneCoordinator {
  readonly options: CoordinatorOptions;
  #input: { domain: string; native: NativeInput } | undefined;

  constructor(options: CoordinatorOptions) {
    this.options = options;
  }

  /** It is made anew for each site, whose policy it obeys. */
  getNativeInput(url = this.options.url): NativeInput {
    const { taskId, pageState } = this.options;
    const domain = extractDomain(url);
    if (this.#input?.domain !== domain) {
      this.#input = { domain, native: createNativeInput(taskId, url, pageState, PAGE_RULES) };
    }
    return this.#input.native;
  }

  /** `hasMachine` is false when the pointer and the keyboard are not this task's to use. */
  click(target: ElementTarget, hasMachine?: boolean): Promise<CoordinatorResult> {
    return this.#underPolicy(target.tabId, hasMachine, async ({ native, extension }) => {
      const aimed = native && (await desktopPointOf(target));
      if (native && aimed && !aimed.isLink && isOnScreen(aimed.point)) {
        const known = (await tabsBesides([])).map(({ tabId }) => tabId);
        const clicked = await native.click(aimed.point);
        if (clicked.ok) {
          await sleep(TAB_OPENS_MS);
          const [opened] = await tabsBesides(known);
          return natively(clicked, { landed: clicked.landed, elementName: aimed.name, opened });
        }
        log.warn('the native click failed:', clicked.error);
      }
      if (extension) return throughExtension('page.click', target);
      return none('No available click method (native disabled, extension unavailable)');
    });
  }

  type(text: string, field: FieldTarget = {}): Promise<CoordinatorResult> {
    return this.#underPolicy(field.tabId, undefined, async ({ native, extension }) => {
      if (native) {
        if (field.ref !== undefined || field.selector) {
          // Without the click, the text would go to whatever has the focus.
          const clicked = await this.click(field);
          if (!clicked.ok) return clicked;
          await sleep(FOCUS_AFTER_CLICK_MS);
        }
        const typed = await native.type(text);
        if (typed.ok) return natively(typed);
        log.warn('native typing failed:', typed.error);
      }
      return extension ? throughExtension('page.type', { text, ...field }) : none('No available type method');
    });
  }

  scroll(amount: number, direction: ScrollDirection = 'down', tabId?: number): Promise<CoordinatorResult> {
    return this.#underPolicy(tabId, undefined, async ({ native, extension }) => {
      const scrolled = await native?.scroll(amount, direction);
      if (scrolled?.ok) return natively(scrolled);
      return extension
        ? throughExtension('page.scroll', { by: amount, direction, tabId })
        : none('No available scroll method');
    });
  }

  drag(start: DragEnd, end: DragEnd): Promise<CoordinatorResult> {
    return this.#underPolicy(start.tabId, undefined, async ({ native }) => {
      if (!native) return none('Drag requires native input');
      const [from, to] = [await this.resolvePoint(start), await this.resolvePoint(end)];
      if (!from || !to) return { ok: false, error: 'Could not resolve drag points', method: 'native' };
      const dragged = await native.drag(from, to);
      return natively(dragged, { from, to, landed: dragged.landed });
    });
  }

  pressKey(keys: string): Promise<CoordinatorResult> {
    return this.#underPolicy(undefined, undefined, async ({ native }) =>
      native ? natively(await native.press(keys)) : throughExtension('keys.press', { keys }),
    );
  }

  async resolvePoint({ x, y, ref, text, tabId }: DragEnd): Promise<Point | null> {
    if (x !== undefined && y !== undefined) return { x, y };
    return (await desktopPointOf({ ref, text, tabId }))?.point ?? null;
  }

  // Looking and moving about are allowed on every site.

  navigate(url: string, tabId?: number): Promise<CoordinatorResult> {
    return timed(throughExtension('page.navigate', { url, tabId }, NAVIGATE_MS));
  }

  getState(tabId?: number, maxChars = 4000): Promise<CoordinatorResult> {
    return timed(throughExtension('page.read', { maxChars, tabId }));
  }

  waitFor(
    condition: { text?: string; selector?: string; timeoutMs?: number },
    tabId?: number,
  ): Promise<CoordinatorResult> {
    return timed(throughExtension('page.waitFor', { ...condition, tabId }, condition.timeoutMs ?? WAIT_MS));
  }

  screenshot(tabId?: number, fullPage = false): Promise<CoordinatorResult> {
    return timed(throughExtension('page.screenshot', { fullPage, tabId }));
  }

  hover(target: ElementTarget): Promise<CoordinatorResult> {
    return timed(throughExtension('page.hover', target));
  }

  async #underPolicy(
    tabId: number | undefined,
    hasMachine: boolean | undefined,
    act: (means: Means) => Promise<Outcome>,
  ): Promise<CoordinatorResult> {
    const tab = await presentTab(tabId);
    const refusal = tab.ok ? refusalOn(tab.url) : tab.error;
    if (!tab.ok || refusal) return { ...none(refusal ?? ''), refused: true, durationMs: 0 };

    const extension = !mayUsePointer(hasMachine) || shouldUseExtension(tab.url);
    const acting = act({ extension, native: extension ? null : this.getNativeInput(tab.url) });
    return timed(acting.catch((error: unknown) => none(String(error))));
  }
}

/** In background work the screen is the person's, and the real pointer would hit whatever they have in front. */
export function mayUsePointer(hasMachine = true): boolean {
  return hasMachine && !backgroundWork().background;
}
