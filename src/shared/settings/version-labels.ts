// The program's version as the user reads it: "1.4.0-beta.2" shows as "1.4.0 Beta 2".
import { upperFirst } from '../text/strings.ts';

interface Prerelease {
  release: string;
  /** "beta", "rc" …; empty when the prerelease part does not begin with a word. */
  channel: string;
  label: string;
}

const PRERELEASE = /^[vV]?(\d+(?:\.\d+)*)-([A-Za-z\d.-]+)$/;
const LEFT_TO_RIGHT_ISOLATE = '\u2066';
const POP_DIRECTIONAL_ISOLATE = '\u2069';

function prereleaseOf(version: string): Prerelease | null {
  const [, release, tail] = PRERELEASE.exec(version.trim()) ?? [];
  if (!release || !tail) return null;
  const pieces = tail.split('.').filter(Boolean);
  const [first = ''] = pieces;
  return {
    release,
    channel: /^[a-z]+$/i.test(first) ? first.toLowerCase() : '',
    label: pieces.map(upperFirst).join(' '),
  };
}

export function isBeta(version: string): boolean {
  return prereleaseOf(version)?.channel === 'beta';
}

export function displayVersion(version: string): string {
  const prerelease = prereleaseOf(version);
  return prerelease ? `${prerelease.release} ${prerelease.label}` : version.trim();
}

/** Keeps its order inside Arabic text. */
export function isolatedVersion(version: string): string {
  return LEFT_TO_RIGHT_ISOLATE + displayVersion(version) + POP_DIRECTIONAL_ISOLATE;
}

/** "1.4" for "1.4.0-beta.2". */
export function betaLine(version: string): string {
  return (prereleaseOf(version)?.release ?? version.trim()).split('.').slice(0, 2).join('.');
}
