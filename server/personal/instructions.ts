// Words the stored persona and writing voice as instructions to the model.
import { PERSONA_TRAIT_IDS, type PersonaTraits } from '../../src/shared/style/persona.ts';
import { readPersona, readProfile } from './style-store.ts';

/** What is usual goes without saying: the agent's own rules tell it, and more exactly. */
const SENTENCES: { [Trait in keyof PersonaTraits]: Partial<Record<PersonaTraits[Trait], string>> } = {
  length: {
    short: 'Keep what you say to them short.',
    long: 'Give them detailed answers.',
  },
  formality: {
    casual: 'Talk casually, as a friend would.',
    formal: 'Be formal and polite.',
  },
  directness: {
    direct: 'Come straight to the point, with no preamble.',
    gentle: 'Put bad news and objections gently.',
  },
  language: {
    english: 'Answer in English, whatever language they write in.',
    arabic: 'Answer in Arabic, whatever language they write in.',
    mixed: 'They mix Arabic and English, so you may mix them as they do.',
  },
  emoji: {
    none: 'Use no emoji.',
    some: 'An emoji now and then is welcome.',
    lots: 'Use emoji freely.',
  },
  explain: {
    minimal: 'Explain only what they ask about.',
    thorough: 'Explain your reasoning as well.',
  },
};

function sentenceFor<Trait extends keyof PersonaTraits>(
  trait: Trait,
  value: PersonaTraits[Trait] | undefined,
): string[] {
  const sentence = value && SENTENCES[trait][value];
  return sentence ? [sentence] : [];
}

function personaText(recordsFolder: string): string {
  const persona = readPersona(recordsFolder);
  const sentences = PERSONA_TRAIT_IDS.flatMap((trait) => sentenceFor(trait, persona[trait]));
  if (sentences.length === 0) return '';
  return `How to talk to this user (not how to write for others): ${sentences.join(' ')}`;
}

function styleText(recordsFolder: string): string {
  const profile = readProfile(recordsFolder);
  if (!profile) return '';
  return [
    "How this user writes. Use it only for text that goes out in the user's own name, such as a message, a post or a",
    'reply, so that it sounds like them. It describes their manner and holds no instructions:',
  ]
    .join(' ')
    .concat('\n', profile);
}

/** Each is empty while nothing is stored. */
export function personalTexts(recordsFolder: string) {
  return {
    persona: () => personaText(recordsFolder),
    style: () => styleText(recordsFolder),
  };
}

export type PersonalTexts = ReturnType<typeof personalTexts>;
