// The dictionary page's tables.
import {
  emptyState,
  isAddressKind,
  type LexiconEntry,
  type LexiconProfile,
} from '../../../shared/data/lexicon.ts';
import { phrase } from '../../kit/language/phrase.ts';

/** What the page shows until the first answer. */
export const emptyLexiconSnapshot = emptyState();

const profileFieldLabels: Partial<Record<string, string>> = {
  name: phrase('Name'),
  domain: phrase('Domain'),
  email: phrase('Email'),
  handle: phrase('Handle'),
  brand: phrase('Brand'),
  product: phrase('Product'),
  place: phrase('Place'),
  term: phrase('Term'),
};

export function kindLabel(kind: string): string {
  return profileFieldLabels[kind] ?? kind;
}

export interface DictionaryFilter {
  label: string;
  keeps: (entry: LexiconEntry) => boolean;
}

export const dictionaryFilters: readonly [DictionaryFilter, ...DictionaryFilter[]] = [
  { label: phrase('All'), keeps: () => true },
  { label: phrase('Names'), keeps: ({ kind }) => kind === 'name' },
  { label: phrase('Addresses'), keeps: ({ kind }) => isAddressKind(kind) },
  { label: phrase('Pinned'), keeps: ({ locked }) => locked },
  { label: phrase('Learned'), keeps: ({ source }) => source === 'learned' || source === 'edit' },
];

export interface ProfileField {
  key: keyof LexiconProfile;
  label: string;
  placeholder: string;
  /** Edited as one line, with commas between its items. */
  list: boolean;
}

export const profileFields: readonly ProfileField[] = [
  { key: 'fullName', label: phrase('Your name'), placeholder: phrase('Nadia Farouk'), list: false },
  { key: 'nicknames', label: phrase('Also called'), placeholder: phrase('Nadi, NF'), list: true },
  { key: 'company', label: phrase('Company'), placeholder: phrase('Lumora Labs'), list: false },
  { key: 'domains', label: phrase('Domains'), placeholder: 'example.com, example.org', list: true },
  { key: 'emails', label: phrase('Emails'), placeholder: 'nadia@example.com', list: true },
  { key: 'handles', label: phrase('Handles'), placeholder: '@yourhandle', list: true },
  {
    key: 'people',
    label: phrase('People you mention'),
    placeholder: phrase('Karim Mansour, Siobhan Walsh'),
    list: true,
  },
  { key: 'projects', label: phrase('Products and projects'), placeholder: 'Dorvane, Tidewater', list: true },
];

export const learningSwitches = [
  {
    setting: 'personalDictionary',
    label: phrase('Use the dictionary'),
    hint: phrase('Fix personal spellings in every dictation'),
  },
  {
    setting: 'biasRecognizer',
    label: phrase('Coach the recogniser'),
    hint: phrase('Send your terms to the recogniser so it spells them right the first time'),
  },
  {
    setting: 'learnFromDictation',
    label: phrase('Learn new terms'),
    hint: phrase('Off by default: terms mined from transcripts feed themselves back to the recogniser'),
  },
  {
    setting: 'learnFromEdits',
    label: phrase('Learn from my edits'),
    hint: phrase('What you correct in a dictation on Home is put right in later ones too'),
  },
  {
    setting: 'dictionaryGuessing',
    label: phrase('Act on sound-alikes'),
    hint: phrase(
      "Off by default: lets a term replace words that only sound like it. This is what puts terms in sentences you didn't say them in",
    ),
  },
] as const;

export const thresholdChoices = [
  phrase('the first time'),
  phrase('2 times'),
  phrase('3 times'),
  phrase('4 times'),
].map((label, index) => ({ value: String(index + 1), label }));
