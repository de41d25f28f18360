// Channels of the personal memory, the writing style and the persona.
import { call, subscription } from '../member.ts';

export const memory = {
  list: call('memory:list'),
  byGroup: call('memory:by-group', 'status'),
  pending: call('memory:pending', 'importId'),
  search: call('memory:search', 'query'),
  update: call('memory:update', 'itemId', 'patch'),
  forget: call('memory:delete', 'itemId'),
  resolveReview: call('memory:resolve-review', 'reviewId', 'decisions'),
  imports: call('memory:imports'),
  export: call('memory:export', 'format'),
  deleteAll: call('memory:delete-all'),
  addFact: call('memory:add-fact', 'text'),
  parseText: call('memory:parse-text', 'pastedText'),
  importStart: call('memory:import-start', 'source'),
  importPaste: call('memory:import-paste', 'source', 'pastedText'),
  importFile: call('memory:import-file', 'source', 'filePath'),
  importState: call('memory:import-state'),
  importCancel: call('memory:import-cancel'),
  onImportProgress: subscription('memory:import-progress'),
  importFromAssistants: call('memory:import'),
};

export const writingVoice = {
  status: call('voice-style:status'),
  answer: call('voice-style:answer', 'questionId', 'answer'),
  forget: call('voice-style:forget'),
};

export const persona = {
  status: call('persona:status'),
  set: call('persona:set', 'traitId', 'value'),
  reset: call('persona:reset'),
};
