// The order of versions, which is that of Semantic Versioning, and the installers' names.
import { VERSION_SHAPE } from '../../../shared/updates/version-shape.ts';

const ALL_DIGITS = /^\d+$/;
const INSTALLER_NAME = /^Dorvane Setup (.+)\.exe$/;

function splitVersion(version: string): { release: number[]; prerelease: string[] } {
  const [release = '', ...rest] = version.trim().split('-');
  return {
    release: release.split('.').map((part) => Number(part) || 0),
    prerelease: rest.join('-').split('.').filter(Boolean),
  };
}

/** A number is older than a word. */
function isNewerPiece(ours: string, theirs: string): boolean {
  const [oursIsNumber, theirsIsNumber] = [ALL_DIGITS.test(ours), ALL_DIGITS.test(theirs)];
  if (oursIsNumber && theirsIsNumber) return Number(ours) > Number(theirs);
  return oursIsNumber === theirsIsNumber ? ours > theirs : theirsIsNumber;
}

function isNewerPrerelease(ours: string[], theirs: string[]): boolean {
  // A release is newer than any of its pre-releases.
  if (ours.length === 0 || theirs.length === 0) return ours.length < theirs.length;
  for (const [index, piece] of ours.entries()) {
    const other = theirs[index];
    if (other === undefined) return true;
    if (piece !== other) return isNewerPiece(piece, other);
  }
  return false;
}

export function isNewer(version: string, than: string): boolean {
  const [ours, theirs] = [splitVersion(version), splitVersion(than)];
  for (let index = 0; index < Math.max(ours.release.length, theirs.release.length); index++) {
    const difference = (ours.release[index] ?? 0) - (theirs.release[index] ?? 0);
    if (difference !== 0) return difference > 0;
  }
  return isNewerPrerelease(ours.prerelease, theirs.prerelease);
}

export function isVersion(value: unknown): value is string {
  return typeof value === 'string' && VERSION_SHAPE.test(value);
}

/** False whenever either is not a version: a malformed text must never lock the program. */
export function belowMinimum(current: string, minimum: string | null | undefined): minimum is string {
  return isVersion(current) && isVersion(minimum) && isNewer(minimum, current);
}

/** Throws for anything but a version, because the name becomes a path. */
export function installerName(version: string): string {
  if (!VERSION_SHAPE.test(version)) throw new Error(`not a version: ${version}`);
  return `Dorvane Setup ${version}.exe`;
}

export function installerVersion(name: string): string | null {
  const version = INSTALLER_NAME.exec(name)?.[1];
  return isVersion(version) ? version : null;
}
