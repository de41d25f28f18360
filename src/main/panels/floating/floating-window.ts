// The conventions that every floating window follows, and the list of those that show.
import { platform } from '../../../platform/current.ts';
import type { AppWindow, WindowOptions } from '../../../platform/windows.ts';
import type { Pushes } from '../../../shared/bridge/contract.ts';
import { push } from '../../core/bridge/push.ts';
import { forwardRendererLogs } from '../../core/windows/renderer-logs.ts';

const floating = new WeakSet<AppWindow>();

export interface FloatingOptions extends Pick<
  WindowOptions,
  'name' | 'title' | 'bounds' | 'focusable' | 'excludeFromCapture'
> {
  route: string;
  /** The name in "[renderer:<name>]", where it is not the window's own. */
  logName?: string;
}

/** Hidden, loading its route and taking the mouse; `setChromeMouse` makes it click-through. */
export function createFloatingWindow({ route, logName, ...options }: FloatingOptions): AppWindow {
  const created = platform().windows.create({ ...options, kind: 'floating' });
  floating.add(created);
  forwardRendererLogs(created, logName);
  created.load({ route });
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

/** Runs `action` now, or once the page that is loading has loaded. */
export function whenLoaded(target: AppWindow, action: () => void): void {
  if (!target.isLoading()) return action();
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

/** Every floating window that shows. */
export function ownFloatingWindows(): AppWindow[] {
  return platform()
    .windows.all()
    .filter((candidate) => floating.has(candidate) && candidate.isVisible());
}

/** Another program that is always on top may have come to lie above ours. */
export function raiseOwnChrome(): void {
  forEachWindow(ownFloatingWindows(), (target) => target.raise());
}
