// The files that came with a request, as its task lists them below the words.

export const GIVEN_FILES = 'Files the person gave you for this (use exactly these):';
export const SENT_FILE = 'I sent this file from Telegram; it is saved on this computer:';
export const SENT_FILES = 'I sent these files from Telegram; they are saved on this computer:';

export function withFiles(task: string, heading: string, files: readonly string[]): string {
  return [task, '', heading, ...files.map((file) => `- ${file}`)].join('\n');
}
