// Reads the file, the workspace and the editor's name out of a window title.
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { forms } from '../../../../shared/text/phrase-forms.ts';
import { baseName, isCodeFile, isProseFile } from './languages.ts';

export interface EditorTitle {
  /** Empty when the title names no code or prose file. */
  file: string;
  workspace: string;
  /** Only when the title shows one. */
  fullPath: string;
  app: string;
}

const isEditorName = forms(
  `visual studio code; vs code; vscode; cursor; windsurf; vscodium; zed; sublime text; notepad++; notepad;
   intellij idea; pycharm; webstorm; rider; goland; phpstorm; clion; rubymine; android studio; fleet;
   microsoft visual studio; trae; kiro; void`,
);

const UNSAVED_MARKS = /^[\s●•○◦*]+/;
/** "Visual Studio Code - Insiders" is one name, although it holds a separator. */
const SEPARATOR = /\s[-—–|]\s(?!insiders(?:\s*\[[^\]]*\])*\s*$)/i;
const EDITION = /\s(?:- insiders|\(unregistered\))$/i;
const BRACKETED = /\s*\[[^\]]*\]/g;
const WORKSPACE_NOTE = /\((?:workspace|admin|administrator)\)/gi;
const FILE_SEGMENT = /^((?:.*[\\/])?[^\s\\/]*\.[a-z0-9+]{1,12})(?:\s*\(([^)]*)\))?(?:\s*\[[^\]]*\])*$/i;
const FULL_PATH = /^(?:[a-z]:[\\/]|\\\\|\/)/i;
const BRACKETED_FOLDER = /\[\s*([a-z]:[\\/][^\]]*)\]/i;

function segmentsOf(title: string): string[] {
  return title
    .split(SEPARATOR)
    .map((segment) => segment.replace(UNSAVED_MARKS, '').trim())
    .filter(Boolean);
}

/** The editor that the title's last segment names, or the empty text. */
export function editorNamedBy(title: string): string {
  const name = (segmentsOf(title).at(-1) ?? '').replace(BRACKETED, '').trim();
  return isEditorName(name.replace(EDITION, '')) ? name : '';
}

function cleanWorkspace(name: string): string {
  return collapseSpaces(name.replace(WORKSPACE_NOTE, '').replace(BRACKETED, ''));
}

export function parseEditorTitle(title: string): EditorTitle | null {
  const segments = segmentsOf(title);
  const app = segments.length >= 2 ? editorNamedBy(title) : '';
  if (app) segments.pop();

  const fileAt = segments.findIndex((segment) => FILE_SEGMENT.test(segment));
  const [, shown = '', ownWorkspace] = FILE_SEGMENT.exec(segments[fileAt] ?? '') ?? [];
  const workspace = cleanWorkspace(ownWorkspace ?? segments.findLast((_, index) => index !== fileAt) ?? '');
  if (!isCodeFile(shown) && !isProseFile(shown))
    return workspace ? { file: '', workspace, fullPath: '', app } : null;
  const fullPath = FULL_PATH.test(shown) ? shown : '';
  return { file: fullPath ? baseName(shown) : shown, workspace, fullPath, app };
}

/** The project folder that some editors show in square brackets. */
export function bracketRoot(title: string): string {
  return BRACKETED_FOLDER.exec(title)?.[1]?.trim() ?? '';
}
