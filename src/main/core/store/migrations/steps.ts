// The migration steps for everything but keyboard shortcuts. `migrate.ts` says when each runs.
import {
  asList,
  asRecord,
  asString,
  asStrings,
  asTrimmed,
  isFiniteNumber,
  isOneOf,
  isRecord,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { CTRL_HOLD_FLOOR_MS, type Settings } from '../../../../shared/settings/settings.ts';
import { logger } from '../../log/logger.ts';

const log = logger('store');

const RETIRED_MODELS = [
  'llama-3.3-70b-versatile',
  'llama-3.1-8b-instant',
  'llama3-70b-8192',
  'llama3-8b-8192',
  'mixtral-8x7b-32768',
  'gemma-7b-it',
  'gemma2-9b-it',
];

export function deliverByPaste(record: UnknownRecord): void {
  if (record.deliveryMode !== 'type') return;
  record.deliveryMode = 'paste';
  log.info('migrated deliveryMode "type" -> "paste" (instant delivery)');
}

export function stopCodeSwitching(record: UnknownRecord): void {
  const language = asRecord(record.language);
  if (language.autoDetectCodeSwitch !== true) return;
  record.language = { ...language, autoDetectCodeSwitch: false };
  log.info('migrated autoDetectCodeSwitch -> false (pin Whisper to the primary language)');
}

export function listLanguages(record: UnknownRecord): void {
  const { language } = record;
  if (!isRecord(language)) return;
  const named = [...new Set(asStrings([language.primary, language.secondary]).filter(Boolean))];
  const languages = named.length > 0 ? named : ['en'];
  const mode = languages.length > 1 ? 'auto' : 'pinned';
  record.language = { ...language, languages, mode };
  log.info(`migrated language -> languages [${languages.join(', ')}] (${mode})`);
}

export function unpinEnglish(record: UnknownRecord): void {
  const language = asRecord(record.language);
  const [first = 'en', ...others] = asList(language.languages);
  if (language.mode !== 'pinned' || first !== 'en' || others.length > 0) return;
  record.language = { ...language, mode: 'auto' };
  log.info('dictation language is now "auto" — it was pinned to English for every clip');
}

export function stopGuessingTerms(record: UnknownRecord): void {
  record.dictionaryGuessing ??= false;
  if (record.learnFromDictation !== true) return;
  record.learnFromDictation = false;
  log.info(
    'mining new dictionary terms from dictation is now off — existing entries are kept, and Dictionary > Learned lists what it had collected',
  );
}

export function clearRetiredModel(record: UnknownRecord): void {
  const model = asTrimmed(record.correctionModel);
  if (!RETIRED_MODELS.includes(model)) return;
  delete record.correctionModel;
  log.info(`cleared retired correctionModel "${model}"`);
}

export function simplifyToEnglish(record: UnknownRecord, defaults: Settings): void {
  if (record.modifierShortcuts !== false) {
    record.modifierShortcuts = false;
    log.info('migrated modifierShortcuts -> false (ctrl+shift is the Windows layout-switch chord)');
  }
  const language = { ...defaults.language, ...asRecord(record.language) };
  if (language.secondary !== 'en' || language.target !== 'en' || language.autoDetectCodeSwitch !== false) {
    record.language = { ...language, secondary: 'en', target: 'en', autoDetectCodeSwitch: false };
    log.info('migrated language -> English only (secondary, target, code-switching)');
  }
  if (!record.submitMode) {
    record.submitMode = 'spoken';
    log.info('migrated submitMode -> "spoken" (Enter is pressed only when you say so)');
  }
}

export function clearSlowModel(record: UnknownRecord): void {
  if (record.correctionModel !== 'openai/gpt-oss-120b') return;
  delete record.correctionModel;
  log.info('cleared correctionModel "openai/gpt-oss-120b" (too slow and too variable for cleanup)');
}

export function dropDeepgram(record: UnknownRecord): void {
  for (const key of ['sttProvider', 'deepgramApiKey', 'deepgramModel', 'deepgramSmartFormat']) {
    if (!(key in record)) continue;
    delete record[key];
    log.info(`removed retired setting "${key}" (Deepgram path was dropped)`);
  }
}

export function replaceModelByMode(record: UnknownRecord): void {
  const model = asString(record.correctionModel);
  if (model.includes('gpt-oss-20b')) {
    record.correctionMode = 'fast';
    log.info(`migrated correctionModel "${model}" -> correctionMode "fast"`);
  }
  delete record.correctionModel;
  delete record.correctionProvider;
}

export function addMeetBlock(record: UnknownRecord, defaults: Settings): void {
  record.meet = { ...defaults.meet, ...asRecord(record.meet) };
  log.info('added the Meet mode settings block (recording stays off until asked for)');
}

export function addMeetDetection(record: UnknownRecord): void {
  const { enabled, autoStart, ...meet } = asRecord(record.meet);
  if (meet.autoDetect === undefined) {
    const whenEnabled = autoStart === true ? 'on' : 'ask';
    const autoDetect = enabled === false ? 'off' : whenEnabled;
    meet.autoDetect = autoDetect;
    log.info(
      `Meet detection is now "${autoDetect}" (was enabled=${String(enabled)}, autoStart=${String(autoStart)})`,
    );
  }
  if (!Array.isArray(meet.neverFor)) meet.neverFor = [];
  if (meet.language === undefined) {
    meet.language = 'auto';
    log.info('meeting language is now "auto" — it was pinned to English for every call');
  }
  record.meet = meet;
  if (!isFiniteNumber(record.agentVoiceSpeed)) record.agentVoiceSpeed = 1;
  if (record.agentVoiceDetail !== 'brief') record.agentVoiceDetail = 'full';
}

export function dropProviderKeys(record: UnknownRecord): void {
  if (record.groqApiKey || record.deepseekApiKey) {
    log.info("removed the provider keys saved in Settings — Dorvane's servers hold the keys now");
  }
  if (record.correctionMode === 'instant') {
    record.correctionMode = 'fast';
    log.info('cleanup "instant" (no cleanup) is retired — moved to "fast"');
  }
  if (record.transcription !== undefined && record.transcription !== 'auto') {
    log.info(`transcription "${toText(record.transcription)}" is retired — moved to "auto"`);
  }
  Object.assign(record, { groqApiKey: '', deepseekApiKey: '', useOwnKeys: false, transcription: 'auto' });
}

/** Onboarding arrived with this version; whoever used Dorvane before is spared it. */
export function migrateTo19(record: UnknownRecord): void {
  if (typeof asRecord(record.onboarding).done !== 'boolean')
    record.onboarding = { done: true, at: 'before-the-welcome' };
  if (!isFiniteNumber(record.soundVolume)) record.soundVolume = 0.5;
  if (typeof record.reduceSounds !== 'boolean') record.reduceSounds = false;
  if (!isOneOf(record.uiLanguage, ['en', 'ar'])) delete record.uiLanguage;
}

export function migrateTo20(record: UnknownRecord): void {
  if (record.correctionMode === 'fast') record.correctionMode = 'instant';
  if (record.chunkedDictation === false) record.chunkedDictation = true;
  if (record.agentNotify === false) record.agentNotify = true;
  delete record.reduceSounds;
  if (record.uiLanguage !== 'ar') record.uiLanguage = 'en';
}

export function migrateTo21(record: UnknownRecord): void {
  if (record.showAgentAlways === true) record.showAgentAlways = false;
}

export function migrateTo22(record: UnknownRecord): void {
  if (!record.agentCodingTool || record.agentCodingTool === 'auto') record.agentCodingTool = 'none';
  record.agentShowTerminal = false;
}

export function migrateTo23(record: UnknownRecord): void {
  const hold = asRecord(record.ctrlHoldToTalk);
  if (typeof hold.holdMs === 'number' && hold.holdMs < CTRL_HOLD_FLOOR_MS) {
    record.ctrlHoldToTalk = { ...hold, holdMs: CTRL_HOLD_FLOOR_MS };
  }
}
