// The folders that a run may use. A named agent keeps to its own, also in a call that names none.
import type { FolderSummary } from '../../../../shared/folders/folder.ts';
import { asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { str } from '../../../agent/tools/arguments.ts';
import type { ToolContext } from '../../../agent/tools/tool.ts';
import { listFolders, findFolder } from '../store/folders.ts';

type Limits = Pick<ToolContext, 'bounds'>;

/** Whether a folder of that name is the agent's to use. */
export function mayUseFolder(name: string, { bounds }: Limits): boolean {
  const folders = bounds?.scopes?.scopes.folders;
  return !folders || folders.some((own) => own.toLowerCase() === name.trim().toLowerCase());
}

export async function foldersInReach(context: Limits): Promise<FolderSummary[]> {
  const paths = context.bounds?.scopes?.folderPaths ?? [];
  return (await listFolders()).filter(
    ({ id, name, path }) => mayUseFolder(name, context) || mayUseFolder(id, context) || paths.includes(path),
  );
}

const names = (folders: readonly FolderSummary[]) => folders.map(({ name }) => `"${name}"`).join(', ');

/** The folder that a call means. What it says when there is none is for the model, and thrown as it stands. */
export function chooseFolder(folders: readonly FolderSummary[], args: UnknownRecord): FolderSummary {
  if (folders.length === 0)
    throw new Unanswered(
      'There are no folders yet. Make one with folders.add and "create": true, or ask the person which documents to put in it.',
    );
  const wanted = asTrimmed(str(args.folder ?? args.name));
  const [only] = folders;
  if (!wanted && only && folders.length === 1) return only;
  if (!wanted) throw new Unanswered(`Say which folder: ${names(folders)}.`);
  const found = findFolder(folders, wanted);
  if (!found)
    throw new Unanswered(`There is no folder called "${wanted}". The folders are: ${names(folders)}.`);
  return found;
}

/** Why a call has no answer, in full sentences for the model. */
export class Unanswered extends Error {}
