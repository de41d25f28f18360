// What somebody has typed and not yet sent stays while they look at another page.
import { useSyncExternalStore } from 'react';
import { Emitter } from '../../../shared/basics/emitter.ts';

/** Made once, outside the component. It lasts as long as the window. */
export function keptState<Value>(initial: Value) {
  let kept = initial;
  const changes = new Emitter();
  function change(next: (before: Value) => Value): void {
    kept = next(kept);
    changes.emit();
  }
  return function useKeptState() {
    return [useSyncExternalStore(changes.on, () => kept), change] as const;
  };
}
