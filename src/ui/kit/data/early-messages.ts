// The code of a view loads after its page. What the main process sends in between waits here for it.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';

type Subscribe<Message> = (take: (message: Message) => void) => Unsubscribe;

export function earlyMessages<Message>(subscribe: Subscribe<Message>) {
  const early: Message[] = [];
  let stopHolding: Unsubscribe | undefined;
  return {
    /** Called by the page's entry. */
    hold(): void {
      stopHolding = subscribe((message) => early.push(message));
    },
    /** Called by the view. */
    follow(take: (message: Message) => void): Unsubscribe {
      stopHolding?.();
      const unsubscribe = subscribe(take);
      for (const message of early.splice(0)) take(message);
      return unsubscribe;
    },
  };
}
