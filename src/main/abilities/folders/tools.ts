// The tools with which the agent works from the user's document folders. What they run is loaded with their first use.
import { onFile, quoting } from '../../../shared/agent/step-words.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { ONLY_READS } from '../../agent/reasoning/goal/coverage.ts';
import { failingUnlessFound, verifiedBy } from '../../agent/tools/checked.ts';
import { KEEPS_TO_ITSELF, type Tool } from '../../agent/tools/tool.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { asksToRead } from '../files/tools/private-files.ts';

/** A folder is named, never a path, and the tools themselves keep a named agent to its folders. */
const READS = {
  ...KEEPS_TO_ITSELF,
  answers: 'content',
  actionClass: 'read',
  lane: 'quiet',
  paths: 'none',
  verifier: ONLY_READS,
} as const satisfies Partial<Tool>;
const WRITES = { ...KEEPS_TO_ITSELF, actionClass: 'write', lane: 'quiet' } as const satisfies Partial<Tool>;

/** A long document is read to its end, with its scanned pages. */
const ADDING_MS = 10 * MINUTE_MS;

const run = () => import('./agent/run-tools.ts');

export const knowledgeToolSpecs: readonly Tool[] = [
  {
    name: 'folders.list',
    summary: serverPrompt('tool.folders.list', 1),
    args: '{}',
    step: 'look at your folders',
    counts: null,
    ...READS,
    run: async (args, context) => (await run()).list(args, context),
  },
  {
    name: 'folders.index',
    summary: serverPrompt('tool.folders.index', 1),
    args: '{ "folder": "Acme Ltd", "sub"?: "Contracts" }',
    step: 'see what is in the folder',
    ...READS,
    run: async (args, context) => (await run()).index(args, context),
  },
  {
    name: 'folders.search',
    summary: serverPrompt('tool.folders.search', 1),
    args: '{ "query": "notice period for termination", "folder"?: "Acme Ltd", "sub"?: "Contracts", "limit"?: 6 }',
    step: quoting('search your folders for "{name}"', 'search your folders', 'query'),
    ...READS,
    run: async (args, context) => (await run()).search(args, context),
  },
  {
    name: 'folders.read',
    summary: serverPrompt('tool.folders.read', 1),
    args: '{ "folder": "Acme Ltd", "file": "S3", "part"?: 7 }',
    step: 'read in your folder',
    words: 'read',
    counts: 'pagesRead',
    ...READS,
    run: async (args, context) => (await run()).read(args, context),
  },
  {
    name: 'folders.check',
    summary: serverPrompt('tool.folders.check', 1),
    args: '{ "folder": "Acme Ltd", "draft": "…the text you wrote, with its [S3 p7] citations…" }',
    step: 'check the draft against your files',
    counts: null,
    ...READS,
    run: async (args, context) => (await run()).check(args, context),
  },
  {
    name: 'folders.add',
    summary: serverPrompt('tool.folders.add', 1),
    args: String.raw`{ "folder": "Acme Ltd", "file"?: "C:\\Users\\me\\Downloads\\contract.pdf", "url"?: "https://…", "text"?: "…", "title"?: "Ticket 4312", "sub"?: "Tickets", "create"?: true, "kind"?: "client" | "project" }`,
    step: onFile('save in your folder "{name}"', 'add to your folder', 'file'),
    ...WRITES,
    asks: ({ file, path }, mayUse) => asksToRead({ path: file ?? path }, mayUse),
    paths: ['file', 'path'],
    timeoutMs: ADDING_MS,
    ...verifiedBy(
      'the item is entered in the folder only after its file has been written',
      failingUnlessFound(async (args, context) => (await run()).add(args, context)),
    ),
  },
  {
    name: 'folders.save',
    summary: serverPrompt('tool.folders.save', 1),
    args: '{ "folder": "Acme Ltd", "title": "Refund policy — draft", "text": "…Markdown…", "sub"?: "Policies", "replace"?: "S12" }',
    step: quoting('save in your folder "{name}"', 'save in your folder', 'title'),
    answers: 'file',
    words: 'written',
    ...WRITES,
    paths: 'none',
    ...verifiedBy(
      'the file is measured on disk after the write',
      failingUnlessFound(async (args, context) => (await run()).save(args, context)),
    ),
  },
];
