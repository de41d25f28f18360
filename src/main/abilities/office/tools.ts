// The tools that work in the person's own Word, Excel and Outlook. What they run is loaded with their first use.
import { byAction, onFile } from '../../../shared/agent/step-words.ts';
import type { StepPhrase } from '../../../shared/agent/step-texts.ts';
import type { FileChange } from '../../../shared/agent/tool-facts.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { showingWhatItFound, verifiedBy } from '../../agent/tools/checked.ts';
import { str } from '../../agent/tools/arguments.ts';
import { hasWayBack } from '../../agent/safety/way-back.ts';
import { officeLock, outlookLock } from '../../agent/tools/sharing/resource-locks.ts';
import type { Tool } from '../../agent/tools/tool.ts';
import { resolvePath } from '../../core/files/resolve-path.ts';
import { isWindows } from '../../core/machine/os.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { asksToRead } from '../files/tools/private-files.ts';
import { officeAction, officeAsks, officeReads, type OfficeTool } from './actions.ts';

const SHARED = {
  lane: 'quiet',
  listed: () => isWindows(),
  // A probe, and a script that takes its whole time.
  timeoutMs: 3 * MINUTE_MS,
} as const satisfies Partial<Tool>;

type FileTool = 'office.word' | 'office.excel';

/** The document itself, or the file that it is saved as. */
const changesOf =
  (tool: FileTool) =>
  (args: UnknownRecord): FileChange[] => {
    const action = officeAction(tool, args);
    const written = action === 'save' ? args.as : args.path;
    const edits = action !== 'save' && action !== 'create';
    return officeReads(tool, args) ? [] : [{ action: 'write', path: resolvePath(str(written)), edits }];
  };

/**
 * What may hold passwords is asked about before it is read, or saved as another file. A document is copied aside before it is
 * changed.
 */
const asksToChange = (tool: FileTool): Tool['asks'] => {
  const changes = changesOf(tool);
  return (args, wrote) =>
    officeReads(tool, args) || officeAction(tool, args) === 'save'
      ? asksToRead(args, wrote)
      : officeAsks(tool, args) && changes(args).some((change) => !hasWayBack(change, wrote));
};

const refusesWithoutApp =
  (tool: OfficeTool): Tool['refuses'] =>
  async (args) =>
    (await import('./missing-app.ts')).missingApp(tool, args);

const OUTLOOK_STEP = byAction('look at your mail in Outlook', {
  send: 'send a mail with Outlook',
  reply: 'answer a mail in Outlook',
  draft: 'draft a mail in Outlook',
});

/** By the file alone: where Word or Excel is missing, Dorvane works on it itself. */
const CHANGES = onFile('change "{name}"', 'change a file');
const ON_FILE = byAction(onFile('read "{name}"', 'read a file'), {
  append: CHANGES,
  replace: CHANGES,
  swap: CHANGES,
  remove: CHANGES,
  accept: CHANGES,
  reject: CHANGES,
  table: CHANGES,
  write: CHANGES,
  format: CHANGES,
  chart: CHANGES,
  create: onFile('write "{name}"', 'write a document'),
  save: onFile('save "{name}"', 'change a file', 'as'),
});

const replacedText = ({ find, replace }: UnknownRecord): Record<string, StepPhrase | null> => ({
  find: str(replace)
    ? { text: '“{before}” becomes “{after}”', values: { before: str(find), after: str(replace) } }
    : { text: 'taken out: “{text}”', values: { text: str(find) } },
  replace: null,
});

/** A tool that works on a file in its own program. */
const onOfficeFile = (
  name: FileTool,
  lock: 'word' | 'excel',
  traits: Pick<Tool, 'args' | 'takes' | 'listed' | 'verifier' | 'run'>,
): Tool => ({
  name,
  summary: serverPrompt(`tool.${name}`, 1),
  ...SHARED,
  ...traits,
  step: ON_FILE,
  actionClass: 'write',
  looks: (args) => officeReads(name, args),
  paths: ['path', 'as'],
  lock: officeLock(lock),
  app: 'none',
  sends: 'none',
  asks: asksToChange(name),
  refuses: refusesWithoutApp(name),
  changes: changesOf(name),
  inPlainWords: (args) => (str(args.action) === 'replace' ? replacedText(args) : {}),
});

export const officeToolSpecs: readonly Tool[] = [
  onOfficeFile('office.word', 'word', {
    args: '{ "action": "read|append|replace|swap|table|remove|format|accept|reject|create|save", "path": "~/Documents/report.docx", "paragraphs"?: [{ "text": "…", "style"?: "Heading 1" }], "after"?: "…", "find"?: "…", "replace"?: "…", "rows"?: [["Name", "Total"], ["Acme", "420"]], "as"?: "~/Documents/report.pdf" }',
    takes: [
      'action',
      'path',
      'as',
      'find',
      'replace',
      'matchCase',
      'all',
      'cell',
      'with',
      'table',
      'author',
      'paragraphs',
      'text',
      'after',
      'before',
      'rows',
      'row',
      'paragraph',
      'comment',
      'picture',
      'style',
      'headerBold',
      'from',
      'bold',
      'italic',
      'size',
      'font',
      'color',
      'highlight',
    ],
    // Nothing else changes a document and keeps its look, also where there is no Word.
    listed: () => true,
    ...verifiedBy(
      'Word reads the document back after saving it',
      showingWhatItFound(async (args, context) =>
        (await import('./word/word-tool.ts')).wordTool(args, context),
      ),
    ),
  }),
  onOfficeFile('office.excel', 'excel', {
    args: '{ "action": "read|write|format|chart|create|save", "path": "~/Documents/budget.xlsx", "sheet"?: "Q3", "range"?: "B2", "values"?: [["Name", "Total"], ["Acme", 420], ["Sum", "=SUM(B3:B9)"]], "type"?: "column", "as"?: "~/Documents/budget.pdf" }',
    takes: [
      'action',
      'path',
      'as',
      'sheet',
      'range',
      'at',
      'values',
      'rows',
      'insert',
      'insertRows',
      'deleteRows',
      'insertColumns',
      'deleteColumns',
      'newSheet',
      'like',
      'sheets',
      'type',
      'title',
      'bold',
      'italic',
      'numberFormat',
      'fill',
      'fontColor',
      'wrap',
      'border',
      'autofit',
    ],
    ...verifiedBy(
      'Excel reads the cells back after saving them',
      showingWhatItFound(async (args, context) =>
        (await import('./excel/excel-tool.ts')).excelTool(args, context),
      ),
    ),
  }),
  {
    name: 'outlook.mail',
    summary: serverPrompt('tool.outlook.mail', 1),
    args: '{ "action": "route|list|read|reply|draft|send", "unread"?: true, "search"?: "invoice", "id"?: "…", "to"?: "sara@example.com", "subject"?: "…", "text"?: "…", "all"?: false }',
    takes: [
      'action',
      'prefer',
      'id',
      'to',
      'cc',
      'subject',
      'text',
      'body',
      'attach',
      'all',
      'older',
      'folder',
      'unread',
      'max',
      'search',
      'from',
    ],
    step: OUTLOOK_STEP,
    words: 'written',
    ...SHARED,
    actionClass: 'outward',
    looks: (args) => officeReads('outlook.mail', args),
    paths: ['attach'],
    lock: outlookLock,
    app: 'none',
    sends: {
      app: { id: 'outlook', name: 'Outlook' },
      actions: ['send', 'reply'],
      textKey: 'text',
      textAlias: 'body',
      toKeys: ['to'],
      alsoKeys: ['cc', 'attach'],
      answers: { to: 'message', readBy: 'read' },
    },
    asks: (args) => officeAsks('outlook.mail', args),
    refuses: refusesWithoutApp('outlook.mail'),
    settles: async (args) => (await import('./outlook/outlook-tool.ts')).settleMail(args),
    ...verifiedBy(
      'a mail is found in Sent Items, and a draft is fetched back',
      showingWhatItFound(async (args, context) =>
        (await import('./outlook/outlook-tool.ts')).outlookTool(args, context),
      ),
    ),
  },
];
