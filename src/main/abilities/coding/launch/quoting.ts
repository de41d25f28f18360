// Puts texts into command lines and titles so that no shell on the way reads anything into them.
import { win32 } from 'node:path';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { cmdQuote } from '../../../core/process/cmd-quote.ts';

const TITLE_CHARS = 80;

export function shQuote(text: string): string {
  return `'${text.replaceAll("'", String.raw`'\''`)}'`;
}

/** False for what quotes cannot keep from cmd.exe: a reference to a variable, and a line break. */
export function cmdSafe(text: string): boolean {
  return !/%[^%\s]+%|[\r\n]/.test(text);
}

/** For cmd.exe as one raw argument: "/s" takes off exactly the outer pair of quotes. */
export function cmdLine(program: string, args: readonly string[]): string {
  return `/d /s /c "${[program, ...args].map(cmdQuote).join(' ')}"`;
}

/** Windows Terminal parts its own commands at semicolons. */
export function wtEscape(text: string): string {
  return text.replaceAll(';', String.raw`\;`);
}

export function safeTitle(text: string): string {
  const plain = collapseSpaces(text.replace(/[\r\n\t"'`;$%&|<>^]/g, ' '));
  return cutText(plain, TITLE_CHARS) || 'Dorvane';
}

/** `what` is the tool's label, or "command". */
export function jobTitle(what: string, folder: string): string {
  return safeTitle(`Dorvane - ${what} - ${lastName(folder)}`);
}

/** The last name of a path of either system. */
export function lastName(folder: string): string {
  return win32.basename(folder.replace(/[\\/]+$/, '')) || folder;
}

export function isCmdShim(path: string): boolean {
  return /\.(?:cmd|bat)$/i.test(path.trim());
}

export interface ToolCommand {
  program: string;
  args: readonly string[];
  /** The arguments are one raw command line. */
  verbatim?: true;
}

/** How an installed tool is started. Null when cmd.exe, which has to run a shim, could not be handed this safely. */
export function toolCommand(path: string, args: readonly string[], windows: boolean): ToolCommand | null {
  if (!windows || !isCmdShim(path)) return { program: path, args };
  if (![path, ...args].every(cmdSafe)) return null;
  return { program: 'cmd.exe', args: [cmdLine(path, args)], verbatim: true };
}
