// Cleans and checks the settled text while the user talks, so that the release pays only for what came last.
import { logger } from '../../../core/log/logger.ts';
import { type EarlySlice, nextSlice, settledPrefix } from '../incremental/slices.ts';
import { spliceTailParagraphs } from '../incremental/splice.ts';
import type { ChunkSession, EarlyChecker, EarlyCleaner } from './session.ts';

const log = logger('chunks');

const CHECK_MIN_CHARS = 500;
/** A shorter answer has lost part of its slice. */
const MIN_CLEANED_SHARE = 0.5;

async function preClean(
  session: ChunkSession,
  cleaner: EarlyCleaner,
  early: EarlySlice,
  pieces: number,
  signal: AbortSignal,
): Promise<void> {
  const { raw, slice, before } = early;
  const base = early.appends ? session.cleaned : null;
  const startedAt = Date.now();
  try {
    const answer = await cleaner(slice, signal, before);
    if (answer === null || (session.closed && !session.takingLastPass)) return;
    const { text, polished = false } = typeof answer === 'string' ? { text: answer } : answer;
    const cleaned = text.trim();
    if (cleaned.length < MIN_CLEANED_SHARE * slice.length) return;
    session.cleaned = base
      ? { raw, cleaned: spliceTailParagraphs(base.cleaned, cleaned), polished: base.polished && polished }
      : { raw, cleaned, polished };
    log.info(
      `${polished ? 'polished' : 'cleaned'} ${slice.length} chars of the transcript in ${Date.now() - startedAt}ms while the user was still talking (${pieces} piece(s), ${raw.length} chars clean so far) — the key release will only pay for what comes after it`,
    );
  } catch (error) {
    if (!signal.aborted)
      log.warn('the early cleanup did not land — the release will clean what is left:', error);
  }
}

/** Starts a pass over the next slice, if there is one and no pass is running. */
export function maybePreClean(
  session: ChunkSession,
  settled: string,
  pieces: number,
  onSettled: () => void,
): void {
  const { cleaner } = session;
  if (!cleaner || session.pass) return;
  const early = nextSlice(settled, session.cleaned, session.attemptedRaw);
  if (!early) return;
  session.attemptedRaw = early.raw;
  session.pass = session.run(async (signal) => {
    await preClean(session, cleaner, early, pieces, signal);
    session.pass = undefined;
    onSettled();
  }).result;
}

async function check(
  session: ChunkSession,
  checker: EarlyChecker,
  raw: string,
  unread: string,
  signal: AbortSignal,
): Promise<void> {
  const startedAt = Date.now();
  try {
    const found = await checker(unread, signal);
    if (!found || session.closed) return;
    session.checked = { raw, found: [...(session.checked?.found ?? []), ...found] };
    log.info(
      `read ${unread.length} chars for misheard words in ${Date.now() - startedAt}ms while the user was still talking (${found.length} found, ${raw.length} chars read so far)`,
    );
  } catch {
    // The release checks whatever has not been read.
  }
}

/** Starts a misheard-word check of the settled text that is new, if there is enough and no check is running. */
export function maybeCheck(session: ChunkSession, settled: string, onSettled: () => void): void {
  const { checker } = session;
  if (!checker || session.checking) return;
  const raw = settledPrefix(settled);
  const read = session.checked?.raw ?? '';
  const unread = raw.slice(read.length).trim();
  if (!raw.startsWith(read) || unread.length < CHECK_MIN_CHARS || raw === session.checkAttemptedRaw) return;
  session.checkAttemptedRaw = raw;
  session.checking = true;
  session.run(async (signal) => {
    await check(session, checker, raw, unread, signal);
    session.checking = false;
    onSettled();
  });
}
