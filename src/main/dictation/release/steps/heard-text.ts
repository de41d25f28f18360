// The passes over the text as it was transcribed: what the recogniser misheard or made up comes out.
import { within } from '../../../../shared/basics/time.ts';
import { resolveChoice } from '../../../../shared/language/languages.ts';
import { allowedScripts } from '../../../../shared/language/scripts.ts';
import { said } from '../../../../shared/language/said.ts';
import { providersNow } from '../../../core/account/local-api/providers-now.ts';
import { logger } from '../../../core/log/logger.ts';
import { recoveryAddress, whatUserMustMend, whileKept } from './failures.ts';
import { noteLibraryRulesFired } from '../../../core/telemetry/improvement/hooks.ts';
import { applyLibraryRules } from '../../../language/lexicon/library/library.ts';
import { writeSpokenFileNames } from '../../../language/text/literals/file-names.ts';
import { stripForeignScripts } from '../../../speech/transcription/artefacts/foreign-scripts.ts';
import { stripHallucinations } from '../../../speech/transcription/artefacts/hallucinations.ts';
import type { Stripped } from '../../../speech/transcription/artefacts/stripped.ts';
import { stripPromptEcho } from '../../../speech/transcription/prompt/echo.ts';
import { somebodySpeaks } from '../../../speech/transcription/voice/somebody-speaks.ts';
import type { BranchEnd } from '../../branches/spoken-dictation.ts';
import { repairHeard, tidyHeard } from '../../cleanup/local-passes.ts';
import { voiceCoding } from '../../slots.ts';
import type { Release } from '../release.ts';

const log = logger('dictation');
const libraryLog = logger('library');
const fileNameLog = logger('filenames');

const PROJECT_FILES_WAIT_MS = 120;

type Pass = (text: string, release: Release) => string | Promise<string>;

function applyServedRules(heard: string): string {
  const { text, changes } = applyLibraryRules(heard);
  if (changes.length > 0) libraryLog.info(changes.join(', '));
  noteLibraryRulesFired(changes);
  return text;
}

function codingContext({ settings, focus }: Release): { mode: string } | null {
  return (settings.quillet && voiceCoding.current?.quilletContext(focus)) || null;
}

function mendCodingCue(text: string, release: Release): string {
  const coding = voiceCoding.current;
  const context = codingContext(release);
  if (!coding || !release.settings.quillet || !(context || release.isForCode)) return text;
  return coding.normalizeQuilletCue(text, context?.mode === 'code');
}

async function projectFiles(text: string, release: Release): Promise<readonly string[]> {
  const coding = voiceCoding.current;
  if (!coding || !codingContext(release) || !/\bdot\b/i.test(text)) return [];
  return within(PROJECT_FILES_WAIT_MS, coding.projectFileNames(release.focus), []).catch(() => []);
}

async function writeFileNames(heard: string, release: Release): Promise<string> {
  if (!release.settings.smartFormatting) return heard;
  const { text, changes } = writeSpokenFileNames(heard, await projectFiles(heard, release));
  if (changes.length > 0) fileNameLog.info(`${changes.length} spoken file name(s) written as names`);
  return text;
}

const NOT_HEARD = said('Nothing was heard — try again.');
const NOT_HEARD_HERE = said(
  'Nothing was heard — try again, or set up a speech provider in Settings → Voice & languages.',
);

/** A text from which nothing was cut stays exactly as it was. */
function cutting(what: string, strip: (text: string, release: Release) => Stripped): Pass {
  return (heard, release) => {
    const { text, removed } = strip(heard, release);
    if (removed.length === 0) return heard;
    log.warn(`cut ${what}: ${removed.join('').length} chars`);
    return text;
  };
}

const PASSES: readonly Pass[] = [
  (text, { settings, language, focus }) => tidyHeard(text, settings, language, focus?.kind),
  applyServedRules,
  mendCodingCue,
  writeFileNames,
  (text, { settings, language, focus }) => repairHeard(text, settings, language, focus?.kind),
  cutting('the prompt read back', (text, { clip }) => stripPromptEcho(text, clip.keyterms ?? [])),
  cutting('silence artefacts', (text) => stripHallucinations(text)),
  cutting('text in another alphabet', (text, { settings }) =>
    stripForeignScripts(text, allowedScripts(resolveChoice(settings.language))),
  ),
];

export async function tidyHeardText(release: Release): Promise<void> {
  release.recognised = release.text;
  for (const pass of PASSES) {
    if (release.text.trim()) release.text = await pass(release.text, release);
    await release.pace();
  }
}

/** Somebody spoke. The models of this computer do not know every language equally well. */
async function isBeyondThisComputer({ clip }: Release): Promise<boolean> {
  return providersNow()?.speech === null && (await somebodySpeaks(clip));
}

export async function endIfNothingHeard(release: Release): Promise<BranchEnd | undefined> {
  if (release.text.trim()) return undefined;
  if (release.savedForLater) {
    log.info('nothing has come back yet — the recording is kept and being retried');
    const whenBack = recoveryAddress(release)
      ? said(
          'Still catching that one — it will be typed here when it comes back, or copied if you have moved on.',
        )
      : undefined;
    release.showNotice(
      whatUserMustMend(release, release.failure) ?? whileKept(release.savedForLater, whenBack),
    );
  } else {
    log.info('empty transcription — nothing to deliver');
    release.showNotice((await isBeyondThisComputer(release)) ? NOT_HEARD_HERE : NOT_HEARD);
  }
  return {};
}
