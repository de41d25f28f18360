// Client and project folders: their page, the agent's tools, and their names for the recogniser and the agent's rules.
import { folderPaths } from '../../agent/runs/slots.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { knowledgeBlocks as knowledgeBlocksSlot } from '../../agent/tools/prompt/subjects.ts';
import { knowledgeTerms as knowledgeTermsSlot } from '../../dictation/slots.ts';
import { registerKnowledgeIpc } from './handlers.ts';
import { listFolders } from './store/folders.ts';
import { knowledgeBlocks, knowledgeTerms } from './knowledge-block.ts';
import { knowledgeToolSpecs } from './tools.ts';

export function registerFolders(): void {
  registerTools(knowledgeToolSpecs);
  registerKnowledgeIpc();
  knowledgeTermsSlot.fill(knowledgeTerms);
  knowledgeBlocksSlot.fill(knowledgeBlocks);
  folderPaths.fill(async (names) => {
    const named = (await listFolders()).filter(({ name }) => names.includes(name));
    return named.map(({ path }) => path);
  });
}
