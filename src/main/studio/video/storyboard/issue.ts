// What a check of a storyboard found.

/**
 * Which rule it was: 1 the record's shape, 2 numbers, 3 cited facts, 4 wording, 6 repetition, 7 the hook, 8 the call
 * to action, 10 length, 11 icons, 12 text direction.
 */
export type CheckNumber = 1 | 2 | 3 | 4 | 6 | 7 | 8 | 10 | 11 | 12;

export interface Issue {
  check: CheckNumber;
  message: string;
  /** Whether the program repaired it by itself. */
  fixed: boolean;
  sceneId?: string;
}
