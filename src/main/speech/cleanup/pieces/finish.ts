// The key release of a dictation in pieces: bounded waits for what is in the air, one retry, then one text.
import { within } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { waitBudgetMs } from '../../../core/net/transfer-budget.ts';
import type { EarlyCleanup } from '../incremental/slices.ts';
import { type ChunkPiece, type ClosedDictation, closeDictation } from '../seams/stitch.ts';
import { withinBudget } from './patience.ts';
import { settlePauseRead, takePauseRead } from './pause-read.ts';
import { withoutEcho } from './read-piece.ts';
import { healAtRelease, type ReleaseRepairs } from './seam-repair.ts';
import type { ChunkSession, EarlyCheck, PauseRead } from './session.ts';
import { chunkSessionExists, retireSession } from './sessions.ts';
import { retryFailed } from './uploads.ts';

const log = logger('chunks');

const DRAIN_DEADLINE_MS = 4000;
const PIECE_BYTES_GUESS = 12 * 1024;
const LAST_PASS_GRACE_MS = 250;

export interface ChunkResult extends ClosedDictation {
  cleaned: EarlyCleanup | null;
  checked: EarlyCheck | null;
  /** Why no piece came back. */
  failure?: unknown;
}

/** Pieces that do not come in time are cancelled, and stay among the failed. */
async function drain(session: ChunkSession, pauseRead: PauseRead | null): Promise<void> {
  let pauseText: string | null = null;
  const awaited: Promise<unknown>[] = [...session.inFlight.values()];
  if (pauseRead) awaited.push(pauseRead.result.then((text) => (pauseText = text)));
  if (awaited.length === 0) return;

  const budgetMs = Math.max(DRAIN_DEADLINE_MS, waitBudgetMs('drain', PIECE_BYTES_GUESS * awaited.length));
  if (!(await withinBudget(budgetMs, Promise.allSettled(awaited)))) {
    const late = session.inFlight.size + Number(pauseRead !== null && pauseText === null);
    log.warn(`${late} piece(s) did not come back in ${budgetMs}ms — retrying them now`);
    session.cancelWork();
  }
  if (pauseRead) settlePauseRead(session, pauseRead, pauseText);
}

async function awaitLastPass(session: ChunkSession): Promise<void> {
  const { pass, cleaned } = session;
  if (!pass) return;
  const startedAt = Date.now();
  session.takingLastPass = true;
  await within(LAST_PASS_GRACE_MS, pass, null);
  session.takingLastPass = false;
  const outcome = session.cleaned === cleaned ? 'it did not land' : 'it landed';
  log.info(`waited ${Date.now() - startedAt}ms for the early cleanup in the air — ${outcome}`);
}

function describeFinish(
  { pieces, merged, missing }: ClosedDictation,
  recovered: number,
  repairs: ReleaseRepairs,
): string {
  const { windows, early, waitedMs, changed } = repairs;
  const clauses = [`stitched ${pieces} piece(s), ${merged} seam(s) merged`];
  if (recovered > 0) clauses.push(`${recovered} recovered on retry`);
  if (missing.length > 0) clauses.push(`still missing ${missing.join(', ')} — kept for later`);
  if (windows > 0) {
    clauses.push(
      `${windows} seam window(s) to repair: ${early} done while talking, ${windows - early} at the release in ${waitedMs}ms, ${changed} changed`,
    );
  }
  return clauses.join(', ');
}

function asLastPart({ finalTail, overlaps }: ChunkSession, piece: ChunkPiece): ChunkPiece {
  return {
    ...piece,
    text: withoutEcho(piece.index, piece.text, finalTail),
    overlapMs: overlaps.get(piece.index - 1),
  };
}

async function finish(session: ChunkSession, finalPiece: ChunkPiece | null): Promise<ChunkResult | null> {
  await drain(session, takePauseRead(session, finalPiece !== null));
  const recovered = await retryFailed(session);
  session.closed = true;
  await awaitLastPass(session);

  const pieces = finalPiece ? [...session.parts, asLastPart(session, finalPiece)] : session.parts;
  const stitched = closeDictation(pieces, session.failed.keys(), session.language);
  if (!stitched) return null;
  if (pieces.length === 0) {
    log.warn(`no piece of this dictation came back — ${stitched.missing.length} held for the retry queue`);
    return { ...stitched, cleaned: null, checked: null, failure: session.failure };
  }

  const repairs = await healAtRelease(session, stitched);
  log.info(describeFinish(stitched, recovered, repairs));
  return {
    ...stitched,
    text: repairs.text,
    needsHealing: false,
    cleaned: session.cleaned,
    checked: session.checked,
  };
}

/** `finalPiece` is the release's own audio, transcribed. Null when there is no session, or nothing in it. */
export async function finishChunkSession(
  id: string,
  finalPiece: ChunkPiece | null,
): Promise<ChunkResult | null> {
  const session = chunkSessionExists(id) && retireSession(id);
  if (!session) return null;
  try {
    return await finish(session, finalPiece);
  } finally {
    // Nobody waits any more for the repairs and early passes that are still in the air.
    session.abort();
  }
}
