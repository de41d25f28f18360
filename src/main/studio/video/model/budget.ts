// How many model calls a video project may make.

export const BUDGET = {
  /** Director, re-ask and micro-fix calls together, for each part of the storyboard. */
  planCallsPerPart: 3,
  digestChunks: 6,
  /** One more digest call, for a chunk that failed. */
  digestRetries: 1,
  patchCallsPerEdit: 2,
  footageCallsPerEdit: 2,
} as const;
