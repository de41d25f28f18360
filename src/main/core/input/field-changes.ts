// Counts what may have changed the focused field or the caret in it: the user's keys and clicks, and our own input.
// Two equal counts say that nothing happened in between.
let changes = 0;

export function noteFieldChange(): void {
  changes++;
}

export function fieldChanges(): number {
  return changes;
}
