// One argument on a command line that cmd.exe reads first and the program after it.

const SPECIAL = /[\s"&|<>^(),;=!]/;

export function cmdQuote(text: string): string {
  if (text && !SPECIAL.test(text)) return text;
  // Before a quote the program takes two backslashes for one. A folder's last one would else take in the next argument.
  return `"${text.replace(/(\\*)"/g, '$1$1""').replace(/\\+$/, '$&$&')}"`;
}
