// Opens a folder, and a file in it, in a code editor.
import { isWindows } from '../../../core/machine/os.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { startDetached } from '../../../core/process/run-program.ts';
import { pickEditor } from '../catalogue/coding-tools.ts';
import { detectCodingTools } from '../catalogue/detect.ts';
import { freshenCodingTool } from '../catalogue/updates.ts';
import { toolCommand } from './quoting.ts';

export interface EditorRequest {
  folder: string;
  file?: string;
  line?: number;
}

const atLeastOne = (value: number) => Math.max(1, Math.round(value));

export function editorOpenArgs({ folder, file, line = 1 }: EditorRequest): string[] {
  return file ? [folder, '-g', `${file}:${atLeastOne(line)}`] : [folder];
}

/** `editor` is an id or a label; without it, or when it is not installed, the first installed one is used. */
export async function openInEditor(
  request: EditorRequest & { editor?: string },
): Promise<{ ok: boolean; text: string }> {
  const editors = (await detectCodingTools()).filter(({ kind }) => kind === 'editor');
  const wanted = request.editor?.toLowerCase();
  const chosen =
    editors.find(({ id, label }) => id === wanted || label.toLowerCase() === wanted) ??
    editors.find(({ id }) => id === pickEditor(editors));
  if (!chosen) return { ok: false, text: 'no code editor (VS Code, Cursor or Windsurf) is installed' };
  const { id, label, path } = chosen;
  void freshenCodingTool(id, path);

  const command = toolCommand(path, editorOpenArgs(request), isWindows());
  if (!command) return { ok: false, text: 'that path cannot be passed to the editor safely (it holds %…%)' };
  const { program, args, verbatim } = command;
  try {
    await startDetached(program, args, { verbatim, visible: !verbatim });
  } catch (error) {
    return { ok: false, text: `could not start ${label}: ${errorMessage(error)}` };
  }
  const { folder, file, line = 1 } = request;
  return { ok: true, text: `opened ${folder} in ${label}${file ? ` at ${file}:${atLeastOne(line)}` : ''}` };
}
