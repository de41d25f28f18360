// Channels of what Dorvane knows about the user's words.
import { call, subscription } from '../member.ts';

export const dictionary = {
  list: call('dictionary:list'),
  add: call('dictionary:add', 'term'),
  edit: call('dictionary:edit', 'entryId', 'newSpelling'),
  delete: call('dictionary:delete', 'entryId'),
  clear: call('dictionary:clear'),
};

export const lexicon = {
  snapshot: call('lexicon:snapshot'),
  add: call('lexicon:add', 'text', 'kind'),
  update: call('lexicon:update', 'entryId', 'patch'),
  delete: call('lexicon:delete', 'entryId'),
  learned: call('lexicon:learned'),
  forgetLearned: call('lexicon:forget-learned'),
  addVariant: call('lexicon:add-variant', 'entryId', 'variant'),
  blockVariant: call('lexicon:block-variant', 'entryId', 'variant'),
  teach: call('lexicon:teach', 'heard', 'meant'),
  deleteRule: call('lexicon:rule-delete', 'ruleId'),
  confirmRule: call('lexicon:rule-confirm', 'ruleId', 'confirmed'),
  approve: call('lexicon:candidate-approve', 'candidateId'),
  reject: call('lexicon:candidate-reject', 'candidateId'),
  setProfile: call('lexicon:profile', 'patch'),
  preview: call('lexicon:preview', 'text'),
  learnFromEdit: call('learning:from-edit', 'transcriptId', 'corrected'),
  onChanged: subscription('lexicon:changed'),
};

export const snippets = {
  list: call('snippets:list'),
  add: call('snippets:add', 'triggerPhrase', 'expansionText'),
  edit: call('snippets:edit', 'snippetId', 'triggerPhrase', 'expansionText'),
  delete: call('snippets:delete', 'snippetId'),
};
