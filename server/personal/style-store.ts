// The persona and the writing voice that the program uploaded, as files in the records folder.
import path from 'node:path';
import { removePatiently } from '../../src/main/core/store/atomic-file.ts';
import { readStoredJson, writeStoredJson } from '../../src/main/core/store/stored-json.ts';
import { asString, isRecord } from '../../src/shared/basics/records.ts';
import { type PersonaTraits, readOverrides } from '../../src/shared/style/persona.ts';

interface StoredStyle {
  /** How the user writes, in lines. */
  profile: string;
  /** How many texts it was measured on, and how many of the interview's questions were answered. */
  samples: number;
  interview: number;
}

const personaPath = (recordsFolder: string) => path.join(recordsFolder, 'persona.json');
const stylePath = (recordsFolder: string) => path.join(recordsFolder, 'style.json');

export function keepPersona(recordsFolder: string, traits: PersonaTraits): void {
  writeStoredJson(personaPath(recordsFolder), { traits }, { indent: 2 });
}

export function readPersona(recordsFolder: string): Partial<PersonaTraits> {
  return readOverrides(readStoredJson(personaPath(recordsFolder), isRecord)?.traits);
}

export function keepStyle(recordsFolder: string, style: StoredStyle): void {
  writeStoredJson(stylePath(recordsFolder), style, { indent: 2 });
}

export function readProfile(recordsFolder: string): string {
  return asString(readStoredJson(stylePath(recordsFolder), isRecord)?.profile);
}

export function forgetStyle(recordsFolder: string): void {
  removePatiently(stylePath(recordsFolder));
}
