// The helper that ships with the program: its folder, and the ids that may pair by account.
import fs from 'node:fs';
import path from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { EXTENSION_FOLDER } from '../../../../shared/browser/protocol.ts';
import { logger } from '../../../core/log/logger.ts';
import { extensionIdFromKey, parseIdList } from './extension-ids.ts';
import { readLedger } from './stored.ts';

/** The ids that stores have given to the helper: none so far. */
const STORE_EXTENSION_IDS: readonly string[] = [];
/** Nothing this short is a public key. */
const MAX_PLACEHOLDER_KEY_LENGTH = 100;

let known: { app: unknown; ids: string[] } | undefined;

export function extensionFolder(): string {
  return path.join(platform().app.paths.root, EXTENSION_FOLDER);
}

function idsFromManifest(): string[] {
  try {
    const manifest: unknown = JSON.parse(
      fs.readFileSync(path.join(extensionFolder(), 'manifest.json'), 'utf8'),
    );
    const key = asString(asRecord(manifest).key);
    return key.length > MAX_PLACEHOLDER_KEY_LENGTH ? [extensionIdFromKey(key)] : [];
  } catch (error) {
    logger('bridge').warn('could not read the extension manifest to learn its id:', error);
    return [];
  }
}

export function ownExtensionIds(): string[] {
  const { app } = platform();
  if (known?.app !== app) {
    const ids = [
      ...STORE_EXTENSION_IDS,
      ...parseIdList(process.env.DORVANE_EXTENSION_IDS),
      ...idsFromManifest(),
    ];
    known = { app, ids: [...new Set(ids)] };
  }
  return known.ids;
}

export function browserPairingInfo(): { paired: number; extensionIds: string[] } {
  return { paired: readLedger().pairings.length, extensionIds: ownExtensionIds() };
}
