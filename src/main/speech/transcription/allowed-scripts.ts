// The scripts that a transcript may be written in. One that is mostly in any other was decoded wrongly.
import { languageInfo, type ScriptName } from '../../../shared/language/languages.ts';
import { looksLikeForeignScript } from '../../../shared/language/scripts.ts';

let allowed: ReadonlySet<ScriptName> = new Set(['Latin']);

export function setAllowedScripts(scripts: Iterable<ScriptName>): void {
  allowed = new Set(['Latin', ...scripts]);
}

export function looksLikeWrongScript(text: string, extraScripts: readonly ScriptName[] = []): boolean {
  return looksLikeForeignScript(text, [...allowed, ...extraScripts]);
}

export function scriptsForDetected(code: string): readonly ScriptName[] {
  return languageInfo(code.trim().toLowerCase())?.scripts ?? [];
}
