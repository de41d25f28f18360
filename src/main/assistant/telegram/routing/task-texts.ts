// The words that a message from the phone becomes for the agent.
import type { MessageKind } from './message.ts';

export interface Attachment {
  kind: MessageKind;
  /** Where it was saved on this computer. */
  path: string;
  /** What is said in a recording. */
  transcript?: string;
}

const isRecording = ({ kind }: Attachment) => kind === 'voice' || kind === 'audio';

function fileBlock(files: readonly Attachment[]): string {
  const heading =
    files.length === 1
      ? 'I sent this file from Telegram; it is saved on this computer:'
      : 'I sent these files from Telegram; they are saved on this computer:';
  const lines = files.map(({ path, kind }) => `- ${path}${kind === 'photo' ? ' (a photo)' : ''}`);
  return [heading, ...lines].join('\n');
}

export function taskText(text: string, attachments: readonly Attachment[]): string {
  const said = text.trim();
  const heard = attachments
    .map(({ transcript = '' }) => transcript.trim())
    .filter(Boolean)
    .join(' ');
  const words = [said, said && heard ? `(Voice note: ${heard})` : heard].filter(Boolean).join(' ');
  const files = attachments.filter((attachment) => !isRecording(attachment));
  if (files.length === 0) return words;
  const wish = words || 'Look at what I sent and tell me what it is, or do what it obviously needs.';
  return `${wish}\n\n${fileBlock(files)}`;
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
