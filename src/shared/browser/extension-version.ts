// Versions of the helper extension: three or four numbers, as browsers write them.

/** An older helper lacks commands that the program sends. */
export const MIN_EXTENSION_VERSION = '0.9.0';

const VERSION = /^(\d+)\.(\d+)\.(\d+)(?:\.(\d+))?/;

function numbersOf(version: string): number[] | undefined {
  const pieces: (string | undefined)[] | undefined = VERSION.exec(version.trim())?.slice(1);
  return pieces?.map((piece) => Number(piece ?? 0));
}

/** A version that cannot be read is older than any that can. */
function compareVersions(a: string, b: string): number {
  const [left, right] = [numbersOf(a), numbersOf(b)];
  if (!left || !right) return Number(Boolean(left)) - Number(Boolean(right));
  return left.map((number, place) => Math.sign(number - (right[place] ?? 0))).find(Boolean) ?? 0;
}

export function extensionNeedsReload(version: string | undefined): boolean {
  return !version || compareVersions(version, MIN_EXTENSION_VERSION) < 0;
}
