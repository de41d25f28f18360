// Telling the address of a web page from a path, a name or another scheme.

export function isWebLink(text: string): boolean {
  return /^https?:\/\//i.test(text);
}
