// How the agent should talk to this user, as six traits.
import { asNumber, asRecord, isOneOf, isRecord, oneOf } from '../basics/records.ts';

/** Each trait's values. Stored personas and the server hold these words. */
const PERSONA_TRAITS = {
  length: ['short', 'medium', 'long'],
  formality: ['casual', 'neutral', 'formal'],
  directness: ['direct', 'balanced', 'gentle'],
  language: ['match', 'english', 'arabic', 'mixed'],
  emoji: ['none', 'some', 'lots'],
  explain: ['minimal', 'some', 'thorough'],
} as const;

export type PersonaTrait = keyof typeof PERSONA_TRAITS;
export type PersonaTraits = { [Trait in PersonaTrait]: (typeof PERSONA_TRAITS)[Trait][number] };
export type PersonaValue = PersonaTraits[PersonaTrait];

export const PERSONA_TRAIT_IDS = [
  'length',
  'formality',
  'directness',
  'language',
  'emoji',
  'explain',
] as const satisfies readonly PersonaTrait[];

export const DEFAULT_PERSONA: Readonly<PersonaTraits> = {
  length: 'medium',
  formality: 'neutral',
  directness: 'balanced',
  language: 'match',
  emoji: 'none',
  explain: 'some',
};

const PERSONA_SOURCES = ['default', 'requests', 'style', 'settings', 'corrections'] as const;
/** What a trait was learned from. */
export type PersonaSource = (typeof PERSONA_SOURCES)[number];

export interface InferredPersona {
  traits: PersonaTraits;
  from: Record<PersonaTrait, PersonaSource>;
  basis: {
    requests: number;
    /** Requests that asked for another manner. */
    corrections: number;
    /** Of the user's own texts. */
    texts: number;
  };
}

export interface PersonaStatus {
  /** In force now. */
  traits: PersonaTraits;
  inferred: PersonaTraits | null;
  overrides: Partial<PersonaTraits>;
  from: InferredPersona['from'] | null;
  basis: InferredPersona['basis'] | null;
  /** When the server last took them. */
  savedAt: string | null;
}

export function isPersonaTrait(value: unknown): value is PersonaTrait {
  return isOneOf(value, PERSONA_TRAIT_IDS);
}

/** The value, where the trait has it. */
export function readTraitValue(trait: PersonaTrait, value: unknown): PersonaValue | undefined {
  const allowed: readonly PersonaValue[] = PERSONA_TRAITS[trait];
  return allowed.find((known) => known === value);
}

/** The valid pairs of trait and value. */
export function readOverrides(value: unknown): Partial<PersonaTraits> {
  const stored = asRecord(value);
  const valid = PERSONA_TRAIT_IDS.flatMap((trait) => {
    const known = Object.hasOwn(stored, trait) ? readTraitValue(trait, stored[trait]) : undefined;
    return known === undefined ? [] : [[trait, known]];
  });
  return Object.fromEntries(valid);
}

/** What the user chose, then what was learned, then the defaults; always in the order of the traits. */
export function effectivePersona(
  measured: PersonaTraits | null,
  overrides: Partial<PersonaTraits>,
): PersonaTraits {
  return { ...DEFAULT_PERSONA, ...measured, ...readOverrides(overrides) };
}

export function forEachTrait<T>(valueOf: (trait: PersonaTrait) => T): Record<PersonaTrait, T> {
  return {
    length: valueOf('length'),
    formality: valueOf('formality'),
    directness: valueOf('directness'),
    language: valueOf('language'),
    emoji: valueOf('emoji'),
    explain: valueOf('explain'),
  };
}

export function readInferred(value: unknown): InferredPersona | null {
  if (!isRecord(value)) return null;
  const from = asRecord(value.from);
  const { requests, corrections, texts } = asRecord(value.basis);
  return {
    traits: effectivePersona(null, readOverrides(value.traits)),
    from: forEachTrait((trait) => oneOf(from[trait], PERSONA_SOURCES, 'default')),
    basis: { requests: asNumber(requests), corrections: asNumber(corrections), texts: asNumber(texts) },
  };
}
