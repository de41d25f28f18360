// Several runs can be under way at once. A lease gives one holder at a time a named surface: the machine, a file,
// the clipboard, a tab. Waiters are served in order of arrival.

/** The machine's mouse, keyboard and screen. */
export const FOREGROUND = 'foreground';

interface Holder {
  /** Who may release it. */
  owner: string;
  /** What others show while they wait. */
  label: string;
}

interface Waiter extends Holder {
  signal: AbortSignal | undefined;
  answer(granted: boolean): void;
}

/** Only held surfaces are here. */
const slots = new Map<string, { holder: Holder; waiting: Set<Waiter> }>();

/** True once the caller holds the surface; false when the signal fired first. A holder that asks again waits behind itself. */
export function acquireSurface(
  surface: string,
  label: string,
  signal?: AbortSignal,
  owner = label,
): Promise<boolean> {
  if (signal?.aborted) return Promise.resolve(false);
  const slot = slots.get(surface);
  if (!slot) {
    slots.set(surface, { holder: { owner, label }, waiting: new Set() });
    return Promise.resolve(true);
  }
  return new Promise((resolve) => {
    const giveUp = () => waiter.answer(false);
    const waiter: Waiter = {
      owner,
      label,
      signal,
      answer(granted) {
        slot.waiting.delete(waiter);
        signal?.removeEventListener('abort', giveUp);
        resolve(granted);
      },
    };
    slot.waiting.add(waiter);
    signal?.addEventListener('abort', giveUp);
  });
}

/** Hands the surface on before it returns, so that no newcomer can slip in ahead of the next in line. */
export function releaseSurface(surface: string, owner?: string): void {
  const slot = slots.get(surface);
  if (!slot || (owner !== undefined && owner !== slot.holder.owner)) return;
  for (const waiter of slot.waiting) {
    const granted = !waiter.signal?.aborted;
    waiter.answer(granted);
    if (granted) {
      slot.holder = { owner: waiter.owner, label: waiter.label };
      return;
    }
  }
  slots.delete(surface);
}

/** Withdraws the owner's waits and hands on what it holds, which is returned. */
function releaseAllFor(owner: string): string[] {
  for (const { waiting } of slots.values()) {
    for (const waiter of waiting) if (waiter.owner === owner) waiter.answer(false);
  }
  const held = heldBy(owner);
  for (const surface of held) releaseSurface(surface, owner);
  return held;
}

export function heldSurfaces(): (Holder & { surface: string; queued: number })[] {
  return [...slots].map(([surface, { holder, waiting }]) => ({ surface, ...holder, queued: waiting.size }));
}

function heldBy(owner: string): string[] {
  return [...slots.keys()].filter((surface) => surfaceOwner(surface) === owner);
}

const surfaceBusyWith = (surface: string): string => slots.get(surface)?.holder.label ?? '';
export const surfaceOwner = (surface: string): string => slots.get(surface)?.holder.owner ?? '';

/** The surfaces that one run holds. */
export interface LeaseSet {
  take(surface: string): Promise<boolean>;
  release(surface: string): void;
  holds(surface: string): boolean;
  held(): string[];
  releaseAll(): void;
}

/**
 * Runs cannot deadlock because all take surfaces in one order: by name, with the machine last. A run that has to
 * wait for a surface first lets go of those it holds that come later, and takes them again afterwards.
 */
export function openLease(owner: string, label: string, signal?: AbortSignal): LeaseSet {
  const holds = (surface: string) => slots.get(surface)?.holder.owner === owner;
  return {
    holds,
    held: () => heldBy(owner),
    release: (surface) => releaseSurface(surface, owner),
    releaseAll: () => void releaseAllFor(owner),
    async take(surface) {
      if (holds(surface)) return true;
      const later = slots.has(surface) ? heldBy(owner).filter((held) => leaseOrder(held, surface) > 0) : [];
      for (const held of later) releaseSurface(held, owner);
      for (const wanted of [surface, ...later.sort(leaseOrder)]) {
        if (!(await acquireSurface(wanted, label, signal, owner))) return false;
      }
      return true;
    },
  };
}

function leaseOrder(one: string, other: string): number {
  return Number(one === FOREGROUND) - Number(other === FOREGROUND) || (one < other ? -1 : 1);
}

/** Give the machine back before waiting for any other surface. */
export const acquireMachine = (label: string, signal?: AbortSignal) =>
  acquireSurface(FOREGROUND, label, signal);
/** Releases it whoever holds it, so call it only while holding it. */
export const releaseMachine = () => releaseSurface(FOREGROUND);
export const machineBusyWith = () => surfaceBusyWith(FOREGROUND);
