// The misheard-word check at the release: started with the clean-up, and waited for only a moment past it.
import { clamp } from '../../../shared/basics/numbers.ts';
import { within } from '../../../shared/basics/time.ts';
import { alignPrefix } from '../../speech/cleanup/incremental/align.ts';
import { applyMisheard } from '../../speech/cleanup/misheard/apply.ts';
import type { MisheardFix } from '../../speech/cleanup/misheard/brief.ts';
import { logger } from '../../core/log/logger.ts';
import type { Release } from '../release/release.ts';
import { MISHEARD_WAIT_MS, misheardTerms, startMisheard, type PendingCheck } from './misheard.ts';

const log = logger('misheard');

/** Past the end of the clean-up. */
const MISHEARD_GRACE_MS = 300;

interface ReleaseCheck {
  spoken: string;
  startedAt: number;
  foundEarly: MisheardFix[];
  check: PendingCheck | undefined;
}

/** What follows the part that was checked while the user spoke. Null when that part cannot be found in the text. */
function misheardRemainder(checkedRaw: string, text: string): string | null {
  const prefix = alignPrefix(checkedRaw, text);
  return prefix === null ? null : text.trim().slice(prefix.trim().length).trim();
}

/** Undefined for code, whose words are nobody's to second-guess. */
export function beginMisheardCheck(
  release: Release,
  spoken: string,
  onlyIfMaybe: boolean,
): ReleaseCheck | undefined {
  const { settings, formatMode, early, clip, signal } = release;
  if (formatMode === 'code' || formatMode === 'literal') return undefined;
  const remainder = early.checked && misheardRemainder(early.checked.raw, spoken);
  const options = { contextInstructions: clip.contextInstructions, onlyIfMaybe, signal };
  return {
    spoken,
    startedAt: Date.now(),
    foundEarly: remainder === null ? [] : (early.checked?.found ?? []),
    check: startMisheard(settings, remainder ?? spoken, options),
  };
}

export async function applyMisheardCheck(release: Release, begun: ReleaseCheck): Promise<void> {
  const { spoken, startedAt, foundEarly, check } = begun;
  if (!check && foundEarly.length === 0) return;
  const waitMs = clamp(startedAt + MISHEARD_WAIT_MS - Date.now(), 0, MISHEARD_GRACE_MS);
  const answer = check ? await within(waitMs, check.pending, null) : null;
  release.signal.throwIfAborted();
  if (!answer && foundEarly.length === 0) {
    const elapsed = Date.now() - startedAt;
    return log.info(
      `no answer within ${elapsed}ms (${MISHEARD_GRACE_MS}ms past the cleanup) — delivered without it`,
    );
  }

  const offered = [...foundEarly, ...(answer?.fixes ?? [])];
  const vocabulary = check?.vocabulary ?? misheardTerms(release.settings);
  const { text, applied, refused } = applyMisheard(
    release.finalText,
    spoken,
    offered,
    vocabulary,
    release.intent.literals,
  );
  const source = answer ? `${answer.model} in ${answer.ms}ms` : 'nothing more at the release';
  log.info(
    `${source}, ${foundEarly.length} found while talking — ${offered.length} offered, ${applied.length} put right, ${refused.length} refused`,
  );
  release.correctFinalText(text);
}
