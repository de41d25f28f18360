// Channels of what Dorvane knows about the user's words.
import type { DictionaryEntry, Snippet } from '../../data/app-data.ts';
import type {
  LearnedFromEdit,
  LearnedSummary,
  LexiconEntryPatch,
  LexiconKind,
  LexiconProfile,
  LexiconResult,
  LexiconState,
} from '../../data/lexicon.ts';
import { call, subscription } from '../member.ts';

export const dictionary = {
  list: call('dictionary:list').typed<[], DictionaryEntry[]>(),
  add: call('dictionary:add', 'term').typed<[term: string], DictionaryEntry[]>(),
  edit: call('dictionary:edit', 'entryId', 'newSpelling').typed<
    [entryId: string, newSpelling: string],
    DictionaryEntry[]
  >(),
  delete: call('dictionary:delete', 'entryId').typed<[entryId: string], DictionaryEntry[]>(),
  clear: call('dictionary:clear').typed<[], DictionaryEntry[]>(),
};

export const lexicon = {
  snapshot: call('lexicon:snapshot').typed<[], LexiconState>(),
  add: call('lexicon:add', 'text', 'kind').typed<[text: string, kind?: LexiconKind], LexiconState>(),
  update: call('lexicon:update', 'entryId', 'patch').typed<
    [entryId: string, patch: LexiconEntryPatch],
    LexiconState
  >(),
  delete: call('lexicon:delete', 'entryId').typed<[entryId: string], LexiconState>(),
  learned: call('lexicon:learned').typed<[], LearnedSummary>(),
  forgetLearned: call('lexicon:forget-learned').typed<[], LexiconState>(),
  addVariant: call('lexicon:add-variant', 'entryId', 'variant').typed<
    [entryId: string, variant: string],
    LexiconState
  >(),
  blockVariant: call('lexicon:block-variant', 'entryId', 'variant').typed<
    [entryId: string, variant: string],
    LexiconState
  >(),
  teach: call('lexicon:teach', 'heard', 'meant').typed<[heard: string, meant: string], LexiconState>(),
  deleteRule: call('lexicon:rule-delete', 'ruleId').typed<[ruleId: string], LexiconState>(),
  confirmRule: call('lexicon:rule-confirm', 'ruleId', 'confirmed').typed<
    [ruleId: string, confirmed: boolean],
    LexiconState
  >(),
  approve: call('lexicon:candidate-approve', 'candidateId').typed<[candidateId: string], LexiconState>(),
  reject: call('lexicon:candidate-reject', 'candidateId').typed<[candidateId: string], LexiconState>(),
  profile: call('lexicon:get-profile').typed<[], LexiconProfile>(),
  setProfile: call('lexicon:profile', 'patch').typed<[patch: Partial<LexiconProfile>], LexiconState>(),
  /** Whether `heard` would be written as `term` once it is one of the term's heard forms. What means something itself is not. */
  canHear: call('lexicon:can-hear', 'heard', 'term').typed<[heard: string, term: string], boolean>(),
  preview: call('lexicon:preview', 'text').typed<[text: string], LexiconResult>(),
  learnFromEdit: call('learning:from-edit', 'transcriptId', 'corrected').typed<
    [transcriptId: string, corrected: string],
    LearnedFromEdit
  >(),
  /** Says only that it changed: a long dictionary takes time to pass on, and is mostly not on screen. */
  onChanged: subscription('lexicon:changed').typed<[]>(),
};

export const snippets = {
  list: call('snippets:list').typed<[], Snippet[]>(),
  add: call('snippets:add', 'triggerPhrase', 'expansionText').typed<
    [triggerPhrase: string, expansionText: string],
    Snippet[]
  >(),
  edit: call('snippets:edit', 'snippetId', 'triggerPhrase', 'expansionText').typed<
    [snippetId: string, triggerPhrase: string, expansionText: string],
    Snippet[]
  >(),
  delete: call('snippets:delete', 'snippetId').typed<[snippetId: string], Snippet[]>(),
};
