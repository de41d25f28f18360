// The processes of browsers.

/** Those that the helper extension can run in. */
export const BROWSERS: readonly string[] = ['chrome', 'msedge', 'brave', 'vivaldi', 'opera', 'arc'];

export const ALL_BROWSERS: readonly string[] = [...BROWSERS, 'firefox', 'chromium', 'librewolf', 'zen'];

/** On Linux its name can have more words: "google-chrome", "brave-browser". */
export function isBrowser(process: string): boolean {
  return process
    .toLowerCase()
    .split('-')
    .some((part) => ALL_BROWSERS.includes(part));
}
