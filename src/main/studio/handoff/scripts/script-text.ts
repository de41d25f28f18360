// Texts of the user's inside a script.

/** A name in a comment. Whatever could end the comment, or the whole script for some readers, becomes a blank. */
export function commentText(text: string): string {
  return text.replace(/[\u0000-\u001F\u007F\u0085\u2028\u2029]/g, ' ');
}

/** A path with a backslash before its last part, as both editors take it. */
export function inFolder(dir: string, file: string): string {
  return `${dir.replace(/[\\/]+$/, '')}\\${file}`;
}
