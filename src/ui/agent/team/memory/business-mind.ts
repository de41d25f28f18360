// The Business mind: the folder in which the agent gathers how a company works, and its sections in shared memory.
import { inFolder } from '../../../../shared/agent/folder-opening.ts';
import type { FolderEntryView, FolderSummary, FolderView } from '../../../../shared/folders/folder.ts';
import type { SharedItem } from '../../../../shared/team/workspace.ts';
import { dorvane } from '../../../kit/bridge.ts';

export const businessMindFolder = 'Business mind';

/** What marks a section in the shared memory. */
export const MIND = { scope: 'company', kind: 'mind', label: businessMindFolder };

export interface MindAnswers {
  where: string;
  never: string;
  words: string;
}

const USUAL_PLACES =
  "this computer's work folders, Chrome, Google Workspace, Slack, Notion and the other connected apps";

/** The agent reads it in English, with the answers as they were typed. */
export function mindTask({ where, never, words }: MindAnswers): string {
  const lines = [
    "Build the company's Business mind in this folder, one Markdown file per section:",
    '1) Roles and work — who does what, and how each person works;',
    '2) How clients are found — channels, offers, the path from first contact to paying;',
    '3) Processes — the recurring jobs, step by step;',
    '4) Meetings — what is decided where, and who owns what.',
    `Look here: ${where || USUAL_PLACES}.`,
    ...(never ? [`Never open or read: ${never}.`] : []),
    ...(words ? [`Search for: ${words}.`] : []),
    'Write only what the sources say, cite the file or page for every point, and say plainly what you could not find. Ask before anything that would be seen by another person.',
  ];
  return inFolder(businessMindFolder, lines.join('\n'));
}

export function briefOf({ where, never, words }: MindAnswers): string {
  return [`Where: ${where}`, `Never: ${never}`, `Keywords: ${words}`].join('\n');
}

export async function findMindFolder(): Promise<FolderSummary | undefined> {
  return (await dorvane.knowledge.list()).find(({ name }) => name === businessMindFolder);
}

/** Null when any part could not be read: what is left of a section must not take its place. */
async function readSection(folderId: string, { id, parts }: FolderEntryView): Promise<string | null> {
  const texts: string[] = [];
  for (let part = 1; part <= Math.max(1, parts); part++) {
    const read = await dorvane.knowledge.read(folderId, id, part).catch(() => null);
    if (!read?.ok) return null;
    texts.push(read.text);
  }
  return texts.join('\n').trim();
}

/** A section that was published before is changed where it stands. `failed` names those that did not get there. */
export async function publishMind(
  { id: folderId, entries }: FolderView,
  items: readonly SharedItem[],
  post: (path: string, body: object) => Promise<boolean>,
): Promise<{ published: number; failed: string[] }> {
  const known = new Map(items.filter(({ kind }) => kind === 'mind').map(({ title, id }) => [title, id]));
  const failed: string[] = [];
  let published = 0;
  for (const entry of entries) {
    const { title } = entry;
    const text = await readSection(folderId, entry);
    if (text === '') continue;
    const id = known.get(title);
    const update = () => post('/api/org/memory/update', { id, text });
    const add = () => post('/api/org/memory', { ...MIND, title, text });
    if (text !== null && (await (id ? update() : add()))) published++;
    else failed.push(title);
  }
  return { published, failed };
}
