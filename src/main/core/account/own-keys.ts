// The program's own keys, which no conversation with a model may hold, however the agent came upon them.
import { readFileSync } from 'node:fs';
import { orElse } from '../../../shared/basics/attempt.ts';
import { dataPath } from '../store/data-folder.ts';
import { credentials } from './credentials.ts';
import { deviceId } from './device.ts';
import { withheldSecrets } from './local-api/process.ts';
import { secretValues, serverVariables } from './local-api/providers.ts';

/** Anything shorter would mask ordinary words. */
const LEAST_KEY_CHARS = 8;
const MASK = '•••';

function ownKeys(): string[] {
  const bridgeToken = orElse(() => readFileSync(dataPath('browser-bridge-token'), 'utf8').trim(), '');
  const providerKeys = secretValues(dataPath(), serverVariables(process.env));
  const keys = [...providerKeys, ...withheldSecrets(), credentials()?.token ?? '', deviceId(), bridgeToken];
  return keys.filter((key) => key.length >= LEAST_KEY_CHARS);
}

export function withoutOwnKeys(text: string): string {
  return ownKeys().reduce((masked, key) => masked.replaceAll(key, MASK), text);
}
