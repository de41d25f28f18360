// A request is tied to one of the person's document folders by its first words. The model sees them; lists do not.
import { cutText } from '../text/cut.ts';

const FOLDER_CHARS = 80;
const OPENING = new RegExp(String.raw`^In the "([^"\r\n]{1,${FOLDER_CHARS}})" folder: ?`);

export function folderOfTask(task: string | null | undefined): string | null {
  return OPENING.exec(task ?? '')?.[1] ?? null;
}

export function taskWithoutFolder(task: string | null | undefined): string {
  return (task ?? '').replace(OPENING, '');
}

/** The task with this folder's opening in place of any it had. */
export function inFolder(folder: string, task: string): string {
  const name = cutText(folder.replace(/["\r\n]/g, '').trim(), FOLDER_CHARS);
  const bare = taskWithoutFolder(task).trim();
  return name ? `In the "${name}" folder: ${bare}` : bare;
}
