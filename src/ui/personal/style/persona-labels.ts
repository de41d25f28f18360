// The words for the traits of the agent's manner.
import type { PersonaTrait, PersonaTraits } from '../../../shared/style/persona.ts';
import { phrase } from '../../kit/language/phrase.ts';

export const personaTraitLabels: Readonly<Record<PersonaTrait, string>> = {
  length: phrase('Reply length'),
  formality: phrase('Formality'),
  directness: phrase('Directness'),
  language: phrase('Language'),
  emoji: phrase('Emoji'),
  explain: phrase('How much it explains'),
};

const personaValueLabels: { [Trait in PersonaTrait]: Record<PersonaTraits[Trait], string> } = {
  length: { short: phrase('Short'), medium: phrase('Medium'), long: phrase('Detailed') },
  formality: { casual: phrase('Casual'), neutral: phrase('Neutral'), formal: phrase('Formal') },
  directness: {
    direct: phrase('Straight to the point'),
    balanced: phrase('Balanced'),
    gentle: phrase('Gentle'),
  },
  language: {
    match: phrase('Same as my message'),
    english: phrase('English'),
    arabic: phrase('Arabic'),
    mixed: phrase('Arabic and English mixed'),
  },
  emoji: { none: phrase('None'), some: phrase('A few'), lots: phrase('Plenty') },
  explain: {
    minimal: phrase('Just what was done'),
    some: phrase('What I need to know'),
    thorough: phrase('Its reasoning too'),
  },
};

/** A trait's values with their words, in order. */
export function personaChoices(trait: PersonaTrait): { value: string; label: string }[] {
  return Object.entries(personaValueLabels[trait]).map(([value, label]) => ({ value, label }));
}
