// Incognito promises that the memory is only read. Whatever writes in the memory folder asks here first.
import { isIncognito } from '../../core/store/incognito.ts';

/** Said to a page that asks for a change. */
export const MEMORY_READ_ONLY = 'Memory is read-only in Incognito.';
export const INCOGNITO_REFUSAL = 'Incognito is on, so nothing is remembered.';

export function refuseInIncognito(): void {
  if (isIncognito()) throw new Error(INCOGNITO_REFUSAL);
}
