// Runs what a button does, and tells whether it is running and how it failed.
import { useState } from 'react';
import { plainTrouble } from '../../../shared/basics/plain-trouble.ts';
import { asRecord, asString, type UnknownRecord } from '../../../shared/basics/records.ts';
import { failureText } from '../../../shared/bridge/ipc-error-text.ts';
import { isSaid, type Sayable } from '../../../shared/language/said.ts';
import { phrase } from '../language/phrase.ts';

export interface Action<Args extends unknown[]> {
  /** Never throws and returns nothing, so it can be an event handler as it is. */
  run: (...args: Args) => void;
  busy: boolean;
  /** In English: show it through `t`. */
  error: Sayable | undefined;
  clearError: () => void;
}

/** Said of a failure without a reason. */
export const UNEXPLAINED = phrase("That didn't work. Try again.");
/** The same, without asking for another try. */
export const DID_NOT_WORK = phrase('That did not work.');

function failureOf({ message, error }: UnknownRecord): Sayable {
  return isSaid(message) ? message : plainTrouble(asString(message) || asString(error) || UNEXPLAINED);
}

/** A throw, or an answer with `ok` false, becomes `error`. */
export function useAction<Args extends unknown[]>(work: (...args: Args) => Promise<unknown>): Action<Args> {
  const [running, setRunning] = useState(0);
  const [error, setError] = useState<Sayable>();

  async function perform(args: Args) {
    setRunning((count) => count + 1);
    setError(undefined);
    try {
      const answer = asRecord(await work(...args));
      if (answer.ok === false) setError(failureOf(answer));
    } catch (thrown) {
      setError(failureText(thrown, UNEXPLAINED));
    } finally {
      setRunning((count) => count - 1);
    }
  }

  return {
    run: (...args) => void perform(args),
    busy: running > 0,
    error,
    clearError: () => setError(undefined),
  };
}
