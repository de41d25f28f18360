// The steps of the guided tour. Each feature registers its own, and pages signal what the user practises.
import { orElse } from '../basics/attempt.ts';
import { Emitter } from '../basics/emitter.ts';

export const TOUR_SIGNALS = {
  start: 'tour.start',
  viewAllOpened: 'ux.view-all.opened',
  shortcutToggled: 'ux.shortcut.toggled',
  sidebarChanged: 'ux.sidebar.changed',
} as const;

export type TourPlacement = 'bottom' | 'top' | 'start' | 'end' | 'center';

export interface TourContext {
  /** Empty until known. */
  os: string;
  pinned: readonly string[];
  signedIn: boolean;
  /** Keys reach the program. */
  hasKeys: boolean;
  /** Holding a key and talking writes into every program. */
  dictatesAnywhere: boolean;
  /** A service stands behind this copy. */
  isHosted: boolean;
  /** For the placeholders in titles and bodies. */
  values: Readonly<Record<string, string>>;
}

export interface TourStep {
  /** "<workstream>.<name>", such as "grow.streak". */
  id: string;
  order: number;
  title: string;
  body: string;
  /** In place of `body` while the dictation key is pressed twice rather than held. */
  bodyWhenToggled?: string;
  owner?: string;
  route?: string;
  /** The name in an element's "data-tour" attribute. */
  target?: string;
  placement?: TourPlacement;
  practice?: { signal: string; times?: number; hint?: string };
  when?: (context: TourContext) => boolean;
}

const STEP_ID = /^[a-z\d-]+\.[a-z\d.-]+$/;

const steps = new Map<string, TourStep>();
const signals = new Emitter<[signal: string]>();

function faultOf({ id, order, title, body, practice }: TourStep): string | null {
  if (!STEP_ID.test(id)) return `tour step id "${id}" must look like "<workstream>.<name>"`;
  if (steps.has(id)) return `tour step "${id}" is registered twice`;
  if (!Number.isFinite(order)) return `tour step "${id}" needs a numeric order`;
  if (!title.trim() || !body.trim()) return `tour step "${id}" needs a title and a body`;
  if (practice && !practice.signal) return `tour step "${id}" practice needs a signal`;
  return null;
}

export function registerTourStep(step: TourStep): void {
  const fault = faultOf(step);
  if (fault) throw new Error(fault);
  steps.set(step.id, step);
}

/** Passes over ids that are registered already. */
export function registerTourSteps(list: readonly TourStep[]): void {
  for (const step of list) if (!steps.has(step.id)) registerTourStep(step);
}

/** @public Tests begin anew with it */
export function clearTourSteps(): void {
  steps.clear();
}

function applies(step: TourStep, context: TourContext): boolean {
  return orElse(() => step.when?.(context) ?? true, false);
}

export function tourSteps(context: TourContext): TourStep[] {
  return [...steps.values()]
    .filter((step) => applies(step, context))
    .sort((first, second) => first.order - second.order || first.id.localeCompare(second.id));
}

export const onTourSignal = signals.on;

export function emitTourSignal(signal: string): void {
  signals.emit(signal);
}

export function practiceProgress(
  step: TourStep,
  seen: number,
  signal: string,
): { seen: number; done: boolean } {
  if (step.practice?.signal !== signal) return { seen, done: false };
  return { seen: seen + 1, done: seen + 1 >= (step.practice.times ?? 1) };
}
