// One piece of a dictation. A dictation that is never cut has a single one.

/** A smaller recording is a header with no audio behind it. */
export const MIN_PIECE_BYTES = 1024;

export interface Piece {
  readonly index: number;
  /** A word may be split at the seam in front of this piece. */
  readonly beganAtHardCut: boolean;
  startedAt: number;
  soundHeard: boolean;
  /** When the level last fell quiet, once speech has been heard. */
  quietSince?: number;
}
