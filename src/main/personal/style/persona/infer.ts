// Infers the persona by fixed rules, from the user's requests, how they write, two settings and their corrections.
import type { Settings } from '../../../../shared/settings/settings.ts';
import {
  DEFAULT_PERSONA,
  forEachTrait,
  type InferredPersona,
  PERSONA_TRAIT_IDS,
  type PersonaSource,
  type PersonaTraits,
} from '../../../../shared/style/persona.ts';
import { countWords } from '../../../../shared/text/letters.ts';
import { ordersToAct } from '../../../agent/reasoning/triage/rules.ts';
import type { VoiceProfile } from '../voice/measure.ts';
import { correctionSignals } from './corrections.ts';

const MAX_REQUESTS = 200;
const MIN_REQUESTS = 5;
const MIN_TEXTS = 10;
const SHORT_REQUEST_WORDS = 8;
const LONG_REQUEST_WORDS = 30;

const ASKS_WHY =
  /\b(?:why|how\s+does|how\s+do|explain)\b|\bwhat\s+does\b[^]*\bmean\b|ليه|ازاي|إزاي|اشرح|يعني ايه/i;
const ARABIC_LETTER = /\p{Script=Arabic}/u;
const LATIN_WORD = /\p{Script=Latin}{3}/u;

export interface PersonaFacts {
  /** Newest first. */
  requests: readonly string[];
  voice: VoiceProfile | null;
  settings: Pick<Settings, 'agentLength' | 'agentManner'>;
}

type Findings = Partial<PersonaTraits>;

function median(counts: readonly number[]): number {
  const sorted = counts.toSorted((first, second) => first - second);
  const middle = sorted.length / 2;
  const [low = 0, high = low] = sorted.slice(Math.ceil(middle) - 1, Math.floor(middle) + 1);
  return (low + high) / 2;
}

function fromRequests(requests: readonly string[]): Findings {
  if (requests.length < MIN_REQUESTS) return {};
  const share = (test: RegExp) => requests.filter((request) => test.test(request)).length / requests.length;
  const words = median(requests.map(countWords));
  const asksWhy = share(ASKS_WHY);
  const isShort = words <= SHORT_REQUEST_WORDS;
  return {
    ...(isShort && { length: 'short' }),
    ...(words >= LONG_REQUEST_WORDS && { length: 'long' }),
    ...(isShort && asksWhy < 0.1 && { explain: 'minimal' }),
    ...(asksWhy >= 0.3 && { explain: 'thorough' }),
    ...(share(ARABIC_LETTER) >= 0.25 && share(LATIN_WORD) >= 0.25 && { language: 'mixed' }),
  };
}

function mixesLanguages({ mixed, franco, arabic, latin }: VoiceProfile): boolean {
  const letters = arabic + latin || 1;
  return mixed >= 0.2 || franco >= 0.15 || Math.min(arabic, latin) / letters >= 0.25;
}

function emojiOf({ emojiPer100Words }: VoiceProfile): PersonaTraits['emoji'] {
  if (emojiPer100Words >= 3) return 'lots';
  return emojiPer100Words >= 0.6 ? 'some' : 'none';
}

const MIN_POINTS = 3;

function formalityOf(voice: VoiceProfile): PersonaTraits['formality'] | undefined {
  const casual = [
    voice.lowercaseStarts >= 0.5,
    voice.laughs.length > 0,
    voice.franco >= 0.1,
    voice.emojiPer100Words >= 1,
    voice.wordsPerSentence <= 9,
  ].filter(Boolean).length;
  const formal = [
    voice.wordsPerSentence >= 18,
    voice.lowercaseStarts < 0.1 && voice.latin > voice.arabic,
    voice.emojiPer100Words < 0.2,
    voice.exclamationsPerSentence < 0.05,
  ].filter(Boolean).length;
  if (casual >= MIN_POINTS && casual > formal) return 'casual';
  return formal >= MIN_POINTS && formal > casual ? 'formal' : undefined;
}

function fromVoice(voice: VoiceProfile | null): Findings {
  if (!voice || voice.texts < MIN_TEXTS) return {};
  const formality = formalityOf(voice);
  return {
    ...(mixesLanguages(voice) && { language: 'mixed' }),
    emoji: emojiOf(voice),
    ...(formality && { formality }),
    ...(voice.wordsPerSentence <= 9 && { directness: 'direct' }),
  };
}

function fromSettings({ agentLength, agentManner }: PersonaFacts['settings']): Findings {
  return {
    ...(agentLength === 'short' && { length: 'short' }),
    ...(agentManner === 'brisk' && { directness: 'direct' }),
    ...(agentManner === 'warm' && { directness: 'gentle' }),
  };
}

/** "Write a professional CV" speaks of the CV, and "make it more professional" of the answers. Of Arabic nobody can tell. */
const NAMES_THING = /\b(?:an?|the|my|our|his|her|their)\b/i;

export function inferPersona({ requests, voice, settings }: PersonaFacts): InferredPersona {
  const kept = requests.filter((request) => request.trim()).slice(0, MAX_REQUESTS);
  const remarks = kept.filter((request) => !NAMES_THING.test(request) || ordersToAct(request) === 0);
  const corrections = remarks.map(correctionSignals).filter((asked) => Object.keys(asked).length > 0);
  // Each wins over those before it, and of the corrections the newest wins.
  const findings: [PersonaSource, Findings][] = [
    ['requests', fromRequests(kept)],
    ['style', fromVoice(voice)],
    ['settings', fromSettings(settings)],
    ...corrections.toReversed().map((asked): [PersonaSource, Findings] => ['corrections', asked]),
  ];

  const traits: PersonaTraits = { ...DEFAULT_PERSONA };
  const from = forEachTrait((): PersonaSource => 'default');
  for (const [source, found] of findings) {
    Object.assign(traits, found);
    for (const trait of PERSONA_TRAIT_IDS) if (found[trait] !== undefined) from[trait] = source;
  }
  const basis = { requests: kept.length, corrections: corrections.length, texts: voice?.texts ?? 0 };
  return { traits, from, basis };
}
