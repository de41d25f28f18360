// Counts what may have changed the focused field or the caret in it: the user's keys and clicks, and our own input.
// Two equal counts say that nothing happened in between.
let changes = 0;

export function noteFieldChange(): void {
  changes++;
}

/** For changes that have been undone, such as letters that were taken back. */
export function forgetFieldChanges(undone: number): void {
  changes -= undone;
}

export function fieldChanges(): number {
  return changes;
}
