// The dictionary page's tables. Their labels are shown in English in every language.
import {
  emptyState,
  isAddressKind,
  type LexiconEntry,
  type LexiconProfile,
} from '../../../shared/data/lexicon.ts';

/** What the page shows until the first answer. */
export const emptyLexiconSnapshot = emptyState();

const profileFieldLabels: Partial<Record<string, string>> = {
  name: 'Name',
  domain: 'Domain',
  email: 'Email',
  handle: 'Handle',
  brand: 'Brand',
  product: 'Product',
  place: 'Place',
  term: 'Term',
};

export function kindLabel(kind: string): string {
  return profileFieldLabels[kind] ?? kind;
}

export interface DictionaryFilter {
  label: string;
  keeps: (entry: LexiconEntry) => boolean;
}

export const dictionaryFilters: readonly [DictionaryFilter, ...DictionaryFilter[]] = [
  { label: 'All', keeps: () => true },
  { label: 'Names', keeps: ({ kind }) => kind === 'name' },
  { label: 'Addresses', keeps: ({ kind }) => isAddressKind(kind) },
  { label: 'Pinned', keeps: ({ locked }) => locked },
  { label: 'Learned', keeps: ({ source }) => source === 'learned' || source === 'edit' },
];

export interface ProfileField {
  key: keyof LexiconProfile;
  label: string;
  placeholder: string;
  /** Edited as one line, with commas between its items. */
  list: boolean;
}

export const profileFields: readonly ProfileField[] = [
  { key: 'fullName', label: 'Your name', placeholder: 'Nadia Farouk', list: false },
  { key: 'nicknames', label: 'Also called', placeholder: 'Nadi, NF', list: true },
  { key: 'company', label: 'Company', placeholder: 'Lumora Labs', list: false },
  { key: 'domains', label: 'Domains', placeholder: 'example.com, example.org', list: true },
  { key: 'emails', label: 'Emails', placeholder: 'nadia@example.com', list: true },
  { key: 'handles', label: 'Handles', placeholder: '@yourhandle', list: true },
  { key: 'people', label: 'People you mention', placeholder: 'Karim Mansour, Siobhan Walsh', list: true },
  { key: 'projects', label: 'Products and projects', placeholder: 'Dorvane, Tidewater', list: true },
];

export const learningSwitches = [
  { setting: 'personalDictionary', label: 'Learning on', hint: 'Fix personal spellings in every dictation' },
  {
    setting: 'biasRecognizer',
    label: 'Coach the recogniser',
    hint: 'Send your terms to the recogniser so it spells them right the first time',
  },
  {
    setting: 'learnFromDictation',
    label: 'Learn new terms',
    hint: 'Off by default: terms mined from transcripts feed themselves back to the recogniser',
  },
  {
    setting: 'learnFromEdits',
    label: 'Learn from my edits',
    hint: 'Any correction you type becomes a permanent rule',
  },
  {
    setting: 'dictionaryGuessing',
    label: 'Act on sound-alikes',
    hint: "Off by default: lets a term replace words that only sound like it. This is what puts terms in sentences you didn't say them in",
  },
] as const;

export const thresholdChoices = [1, 2, 3, 4].map((times) => ({
  value: String(times),
  label: times === 1 ? 'the first time' : `${times} times`,
}));
