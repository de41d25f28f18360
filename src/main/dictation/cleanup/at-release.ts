// Decides whether a dictation is worth a model's time, and makes its final text either way.
import { splitWords } from '../../../shared/text/strings.ts';
import { cleanupKeptEnough } from '../../speech/cleanup/guards/kept-enough.ts';
import { needsCleanup, shortDictationLimit } from '../../speech/cleanup/needs-cleanup.ts';
import { logger } from '../../core/log/logger.ts';
import { protectLiterals, type MaskedText } from '../../language/text/literals/protect.ts';
import type { Release } from '../release/release.ts';
import { noteTiming } from '../timing/records.ts';
import { cleanByModel, lacksStop } from './by-model.ts';
import { applyMisheardCheck, beginMisheardCheck } from './misheard-at-release.ts';

const log = logger('correction');
const polishLog = logger('polish');

function judge(text: string, isUnended: boolean): 'short' | 'clean' | 'needed' {
  const words = splitWords(text).length;
  if (words > 0 && words <= shortDictationLimit(text)) {
    log.info(`${words} words — delivering without a cleanup call`);
    return 'short';
  }
  const { needed, why } = needsCleanup(text, isUnended);
  log.info(needed ? `cleaning — ${why}` : `${why} — delivering without a cleanup call`);
  return needed ? 'needed' : 'clean';
}

async function useModel(release: Release, masked: MaskedText, maskedAsSpoken: string): Promise<void> {
  const { polish } = release.clip;
  const { text, by } = await cleanByModel(release, masked, maskedAsSpoken);
  noteTiming(release.id, { cleanupBy: by, polish: polish || undefined });
  release.finalText = masked.restore(text);
  // An editor may rightly shorten.
  if (polish) return;
  await release.pace();
  const spoken = masked.restore(maskedAsSpoken);
  const { ok, share } = cleanupKeptEnough(spoken, release.finalText);
  if (ok) return;
  log.warn(`the cleanup kept ${Math.round(share * 100)}% of the words — delivering the words as said`);
  release.correctFinalText(spoken);
}

export async function cleanUpAtRelease(release: Release): Promise<void> {
  const { intent, settings, clip } = release;
  const masked = protectLiterals(intent.text, intent.literals);
  const maskedAsSpoken = release.withSpokenFormatting(masked.text);
  await release.pace();
  const spoken = masked.restore(maskedAsSpoken);
  const isUnended = lacksStop(release, spoken);
  const isInstant = settings.correctionMode === 'instant';
  const verdict = judge(masked.text, isUnended);

  if (clip.polish && (isInstant || verdict === 'short')) {
    const despite = isInstant ? 'the clean-up mode is instant' : 'the dictation is short';
    polishLog.info(`asked for explicitly — running the editor even though ${despite}`);
  }
  const usesModel = clip.polish || (!isInstant && verdict === 'needed');
  // Asked first: a model on the user's own computer may answer one call at a time.
  const cleaning = usesModel ? useModel(release, masked, maskedAsSpoken) : undefined;
  const misheard = beginMisheardCheck(release, spoken, !clip.polish && verdict !== 'needed');
  if (cleaning) {
    await cleaning;
  } else {
    release.finalText = spoken;
    release.send('transcript:partial', spoken);
    noteTiming(release.id, { cleanupBy: isInstant ? 'local (instant)' : 'local' });
  }
  if (misheard) await applyMisheardCheck(release, misheard);
}
