// The conventions that every floating window follows, and the list of those that show.
import { platform } from '../../../../platform/current.ts';
import type { AppWindow, WindowOptions } from '../../../../platform/windows.ts';
import type { Pushes } from '../../../../shared/bridge/contract.ts';
import { push } from '../../../core/bridge/push.ts';
import { forwardRendererLogs } from '../../../core/windows/renderer-logs.ts';
import { reloadAfterCrashes } from './crash-reload.ts';

const floating = new WeakSet<AppWindow>();

export interface FloatingOptions extends Pick<
  WindowOptions,
  'name' | 'title' | 'bounds' | 'focusable' | 'movable' | 'excludeFromCapture'
> {
  /** The name in "[renderer:<name>]", where it is not the window's own. */
  logName?: string;
  /** Its owner loads the page again after a crash. */
  reloadsItself?: boolean;
}

/** A route of the bundle, or a small page of the main process's own, which gets no bridge. */
type FloatingPage = { route: string; html?: undefined } | { html: string; route?: undefined };

/** Hidden, loading its page and taking the mouse; `setChromeMouse` makes it click-through. */
export function createFloatingWindow({
  logName,
  reloadsItself,
  route,
  html,
  ...options
}: FloatingOptions & FloatingPage): AppWindow {
  const created = platform().windows.create({ ...options, kind: 'floating', ...(html && { bridge: false }) });
  floating.add(created);
  created.showOnAllDesktops?.();
  forwardRendererLogs(created, logName);
  const page = html === undefined ? { route } : { html };
  if (!reloadsItself) reloadAfterCrashes(created, page);
  created.load(page);
  return created;
}

/** At most one window, made on first use and again after it was closed. */
export class SingleWindow {
  readonly #make: () => AppWindow;
  #window: AppWindow | undefined;

  constructor(make: () => AppWindow) {
    this.#make = make;
  }

  /** Never creates. */
  readonly get = (): AppWindow | undefined => (this.#window?.isClosed() ? undefined : this.#window);
  readonly ensure = (): AppWindow => this.get() ?? (this.#window = this.#make());
  readonly isVisible = (): boolean => this.get()?.isVisible() ?? false;
}

/** Runs `action` now, or once the page that is loading, or has crashed, has loaded. */
export function whenLoaded(target: AppWindow, action: () => void): void {
  if (!target.isLoading() && !target.isCrashed()) return action();
  const stopWaiting = target.on('loaded', () => {
    stopWaiting();
    action();
  });
}

export function pushWhenLoaded<Channel extends keyof Pushes>(
  target: AppWindow | undefined,
  channel: Channel,
  ...payload: Pushes[Channel]['payload']
): void {
  if (target) whenLoaded(target, () => push(target, channel, ...payload));
}

/** A window that is closing may refuse anything, and must not keep the others from their turn. */
export function forEachWindow(targets: Iterable<AppWindow>, action: (target: AppWindow) => void): void {
  for (const target of Array.from(targets)) {
    try {
      if (!target.isClosed()) action(target);
    } catch {
      continue;
    }
  }
}

export function allFloatingWindows(): AppWindow[] {
  return platform()
    .windows.all()
    .filter((candidate) => floating.has(candidate));
}

/** Every floating window that shows. */
export function ownFloatingWindows(): AppWindow[] {
  return allFloatingWindows().filter((candidate) => candidate.isVisible());
}

/** Another program that is always on top may have come to lie above ours. */
export function raiseOwnChrome(): void {
  forEachWindow(ownFloatingWindows(), (target) => target.raise());
}
