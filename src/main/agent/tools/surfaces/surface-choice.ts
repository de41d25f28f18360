// Whether the user's screen may be taken now. Nothing yet asks which surface should do an action, the least intrusive
// first.
import { isFileAction, type ActionKind } from './adapters.ts';

const SURFACE_ORDER = ['api', 'background-browser', 'focus-free', 'foreground'] as const;
export type Surface = (typeof SURFACE_ORDER)[number];

export const FOREGROUND_QUESTION = 'I need your screen for one step — now or later?';

export interface SurfaceAction {
  kind: ActionKind;
  /** A service that does it directly. */
  api?: string | null;
  onDisk?: boolean;
  web?: boolean;
  /** The page needs the user's own signed-in browser. */
  needsUserSession?: boolean;
  app?: string | null;
  /** The application can be worked, or read, through Windows accessibility. */
  appActsFocusFree?: boolean;
  appReadsFocusFree?: boolean;
}

export interface SurfaceEnvironment {
  backgroundBrowser?: boolean;
  userBrowserExtension?: boolean;
}

export interface SurfaceFit {
  surface: Surface;
  reason: string;
}

export interface ForegroundContext {
  preApproved?: boolean;
  canAsk?: boolean;
}

export interface ForegroundDecision {
  decision: 'go' | 'ask' | 'defer';
  question: string | null;
}

function routeSurfaces(action: SurfaceAction, environment: SurfaceEnvironment = {}): SurfaceFit[] {
  const reasons = isFileAction(action.kind, action.onDisk)
    ? { api: 'it is a file on disk, which needs no screen at all' }
    : screenReasons(action, environment);
  if (action.api) reasons.api = `${action.api} does this directly, with no screen involved`;
  return SURFACE_ORDER.flatMap((surface) => (reasons[surface] ? { surface, reason: reasons[surface] } : []));
}

function screenReasons(
  action: SurfaceAction,
  environment: SurfaceEnvironment,
): Partial<Record<Surface, string>> {
  const reasons: Partial<Record<Surface, string>> = {};
  const reads = action.kind === 'read';
  if (action.web) {
    if (environment.backgroundBrowser && !action.needsUserSession) {
      reasons['background-browser'] =
        "Dorvane's own browser, which works without a window, so your screen is untouched";
    }
    if (environment.userBrowserExtension) {
      reasons['focus-free'] =
        'a tab of your own browser, driven from inside the page without your mouse or keyboard';
    }
  } else if (action.app && (reads ? action.appReadsFocusFree : action.appActsFocusFree)) {
    reasons['focus-free'] =
      `${action.app} can be ${reads ? 'read' : 'worked'} through Windows accessibility without taking your screen`;
  }
  if (action.kind !== 'domain' || action.api) {
    reasons.foreground = 'your screen, mouse and keyboard — nothing else can do this step';
  }
  return reasons;
}

export function foregroundDecision({ preApproved, canAsk }: ForegroundContext): ForegroundDecision {
  if (preApproved) return { decision: 'go', question: null };
  return canAsk ? { decision: 'ask', question: FOREGROUND_QUESTION } : { decision: 'defer', question: null };
}

/** @public Nothing calls it yet */
export function chooseSurface(
  action: SurfaceAction,
  environment: SurfaceEnvironment,
  context: ForegroundContext,
): ForegroundDecision & { surface: Surface | null; fits: SurfaceFit[] } {
  const fits = routeSurfaces(action, environment);
  const surface = fits[0]?.surface ?? null;
  if (surface === 'foreground') return { surface, fits, ...foregroundDecision(context) };
  return { surface, fits, decision: surface ? 'go' : 'defer', question: null };
}
