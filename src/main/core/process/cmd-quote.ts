// Command lines of Windows.

/** Before a command: it and what it starts write in the code page of their console, which is an old one unless told otherwise. */
export const IN_UTF8 = 'chcp 65001>nul & ';

const SPECIAL = /[\s"&|<>^(),;=!]/;

/** One argument, which cmd.exe reads first and the program after it. */
export function cmdQuote(text: string): string {
  if (text && !SPECIAL.test(text)) return text;
  // Before a quote the program takes two backslashes for one. A folder's last one would else take in the next argument.
  return `"${text.replace(/(\\*)"/g, '$1$1""').replace(/\\+$/, '$&$&')}"`;
}

/** An argument as Windows' programs read it from their command line. */
export function windowsArgument(text: string): string {
  if (text && !/[\s"]/.test(text)) return text;
  return `"${text.replace(/(\\*)"/g, String.raw`$1$1\"`).replace(/\\+$/, '$&$&')}"`;
}
