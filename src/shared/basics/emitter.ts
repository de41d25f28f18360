// One typed event with any number of listeners.

/** What every subscription returns: calling it ends the subscription, and calling it again does nothing. */
export type Unsubscribe = () => void;

/** Undoes all of them, in their order. */
export function combinedUndo(undos: readonly Unsubscribe[]): Unsubscribe {
  return () => {
    for (const undo of undos) undo();
  };
}

export class Emitter<Args extends unknown[] = []> {
  readonly #subscriptions = new Set<{ listener: (...args: Args) => void }>();

  /** Bound, so that a module can export it as its own `onSomething`. */
  readonly on = (listener: (...args: Args) => void): Unsubscribe => {
    const subscription = { listener };
    this.#subscriptions.add(subscription);
    return () => void this.#subscriptions.delete(subscription);
  };

  /** A listener that throws is logged and keeps neither the others nor the sender from going on. */
  emit(...args: Args): void {
    for (const { listener } of Array.from(this.#subscriptions)) {
      try {
        listener(...args);
      } catch (error) {
        console.error('[events] a listener failed:', error);
      }
    }
  }
}
