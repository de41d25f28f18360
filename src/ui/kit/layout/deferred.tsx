// Draws a component whose code is loaded on first use. React's own `lazy` holds a loaded view back for up
// to 300 ms once a fallback has shown, which is longer than a page switch may take.
import { createElement, useEffect, useState, type ComponentType, type ReactNode } from 'react';
import { errorMessage } from '../../../shared/basics/errors.ts';

/** A row of a table, such as `async () => (await import('./jobs-page.tsx')).JobsPage`. */
export type ViewLoader<Props = object> = () => Promise<ComponentType<Props>>;

/** The components of one table, remembered by their loaders. */
export class ViewCache<Props extends object> {
  readonly #views = new Map<ViewLoader<Props>, ComponentType<Props>>();

  get(loader: ViewLoader<Props>): ComponentType<Props> | undefined {
    return this.#views.get(loader);
  }

  async load(loader: ViewLoader<Props>): Promise<void> {
    if (!this.#views.has(loader)) this.#views.set(loader, await loader());
  }
}

interface DeferredProps<Props extends object> {
  cache: ViewCache<Props>;
  loader: ViewLoader<Props>;
  props: Props;
  fallback?: ReactNode;
}

/** A failed load is thrown while drawing, for the error boundary around it. */
export function Deferred<Props extends object>({ cache, loader, props, fallback }: DeferredProps<Props>) {
  const [outcome, setOutcome] = useState<{ failure?: Error }>({});
  const view = cache.get(loader);

  useEffect(() => {
    if (view) return;
    cache.load(loader).then(
      () => setOutcome({}),
      (error: unknown) => setOutcome({ failure: new Error(errorMessage(error), { cause: error }) }),
    );
  }, [cache, loader, view]);

  if (outcome.failure) throw outcome.failure;
  return view ? createElement(view, props) : fallback;
}
