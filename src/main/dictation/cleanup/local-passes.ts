// The passes that heard text gets before any model sees it, whether at the release or while the user is speaking.
import type { FormatMode, SurfaceKind } from '../../../shared/text/format-mode.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { logger } from '../../core/log/logger.ts';
import { lexicon } from '../../language/lexicon/loaded.ts';
import { applyVoiceCommands, type VoiceCommandOptions } from '../../language/text/format/voice-commands.ts';
import { isOtherLatinLanguage } from '../../language/text/language/other-latin.ts';
import { writeSpokenAddresses } from '../../language/text/literals/addresses.ts';
import { mendGrammar } from '../../language/text/repair/grammar.ts';
import { fixHomophones } from '../../language/text/repair/homophones.ts';
import { describeRepairs, repairText } from '../../language/text/repair/repair-text.ts';
import { knownTerms } from '../../language/text/repair/terms.ts';
import { tidyText } from '../../language/text/tidy/tidy-text.ts';
import { languageForPasses } from '../language/languages.ts';

const addressLog = logger('addresses');
const grammarLog = logger('grammar');
const repairLog = logger('repair');

const unlessBlank = (text: string, otherwise: string) => (text.trim() ? text : otherwise);

/** Fillers out, spoken addresses written. */
export function tidyHeard(
  heard: string,
  settings: Settings,
  knownLanguage?: string,
  surface?: SurfaceKind,
): string {
  if (!settings.smartFormatting) return heard;
  const language = languageForPasses(settings, knownLanguage);
  const tidied = unlessBlank(
    tidyText(heard, { removeFillers: true, language, asWritten: surface === 'terminal' }).text,
    heard,
  );
  const { text, changes } = writeSpokenAddresses(tidied);
  if (changes.length > 0) addressLog.info(`${changes.length} spoken address(es) written`);
  return text;
}

/** Gibberish out, misheard words and single-letter homophones put right. */
export function repairHeard(
  heard: string,
  settings: Settings,
  knownLanguage?: string,
  surface?: SurfaceKind,
): string {
  const { personalDictionary } = settings;
  // A terminal takes "npm install typescript" only as it is.
  const smartFormatting = settings.smartFormatting && surface !== 'terminal';
  const { text, changes } = repairText(heard, {
    lexicon: personalDictionary ? lexicon() : null,
    corrections: smartFormatting,
    language: languageForPasses(settings, knownLanguage),
  });
  if (changes.length > 0) repairLog.info(describeRepairs(changes));
  if (!text.trim()) repairLog.warn('the whole transcript read as noise — delivering it unchanged');
  const repaired = unlessBlank(text, heard);
  return smartFormatting ? unlessBlank(fixHomophones(repaired).text, repaired) : repaired;
}

export interface SpokenFormat extends VoiceCommandOptions {
  formatMode?: FormatMode;
  language?: string;
}

/** Marks and layout that were said are written, and then the grammar is put right. */
export function writeSpokenFormatting(text: string, settings: Settings, format: SpokenFormat): string {
  const { formatMode = 'prose', language, ...options } = format;
  const { smartFormatting, personalDictionary, voiceCommandsEnabled, emojiSkinTone } = settings;
  const formatted = applyVoiceCommands(text, formatMode, voiceCommandsEnabled, { emojiSkinTone, ...options });
  // Code and a terminal take the words only as they are, and the rules know English alone.
  const isCode = formatMode === 'code' || options.surface === 'terminal';
  if (!smartFormatting || isCode || isOtherLatinLanguage(languageForPasses(settings, language)))
    return formatted;
  const { text: mended, fixes } = mendGrammar(formatted, knownTerms(personalDictionary ? lexicon() : null));
  if (fixes > 0) grammarLog.info(`${fixes} slip(s) of grammar put right`);
  return mended;
}

export function earlyLocalPasses(text: string, settings: Settings): string {
  return repairHeard(tidyHeard(text, settings), settings);
}
