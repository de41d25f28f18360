// One action on a Wrap at a time: it runs, says what became of it, and the Wrap is read again.
import { useState } from 'react';
import { type Sayable } from '../../../../shared/language/said.ts';

export interface WrapActions {
  /** A task's id, "all" or "recap", while it runs. */
  busy: string | null;
  run: (name: string, action: () => Promise<{ message: Sayable }>) => void;
}

export function useWrapActions(onFlash: (message: Sayable) => void, reload: () => void): WrapActions {
  const [busy, setBusy] = useState<string | null>(null);
  async function perform(name: string, action: () => Promise<{ message: Sayable }>): Promise<void> {
    setBusy(name);
    try {
      onFlash((await action()).message);
    } catch (error) {
      console.warn('[meet] an action on the meeting failed:', error);
    }
    reload();
    setBusy(null);
  }
  return { busy, run: (name, action) => void perform(name, action) };
}
