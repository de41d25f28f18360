// The words that a message from the phone becomes for the agent.
import { SENT_FILE, SENT_FILES, withFiles } from '../../../../shared/agent/given-files.ts';
import type { MessageKind } from './message.ts';

export interface Attachment {
  kind: MessageKind;
  /** Where it was saved on this computer. */
  path: string;
  /** What is said in a recording. */
  transcript?: string;
}

const isRecording = ({ kind }: Attachment) => kind === 'voice' || kind === 'audio';

const WORDLESS = 'Look at what I sent and tell me what it is, or do what it obviously needs.';
/** An album comes as a message for each of its pictures, and only the first has the words. */
const WORDLESS_ADDITION = 'This belongs to it too.';

/** `isAddition`: it goes to a task that runs already. */
export function taskText(text: string, attachments: readonly Attachment[], isAddition = false): string {
  const said = text.trim();
  const heard = attachments
    .map(({ transcript = '' }) => transcript.trim())
    .filter(Boolean)
    .join(' ');
  const words = [said, said && heard ? `(Voice note: ${heard})` : heard].filter(Boolean).join(' ');
  const files = attachments.filter((attachment) => !isRecording(attachment));
  if (files.length === 0) return words;
  const wish = words || (isAddition ? WORDLESS_ADDITION : WORDLESS);
  const named = files.map(({ path, kind }) => `${path}${kind === 'photo' ? ' (a photo)' : ''}`);
  return withFiles(wish, files.length === 1 ? SENT_FILE : SENT_FILES, named);
}

export function continueTask(task: string): string {
  return `Carry on with this task from where it stopped: check what is already done, then finish the rest.\n\nThe task: ${task.trim()}`;
}

const MAKES = /\b(?:create|make|write|save|export|generate|extract|compile|build)\b/i;
const A_FILE = /\b(?:file|report|spreadsheet|workbook|document|presentation|pdf|docx|xlsx|csv|pptx)\b/i;

/** The task asks for a file to be made. */
export function expectsFileArtifact(task: string): boolean {
  return MAKES.test(task) && A_FILE.test(task);
}
