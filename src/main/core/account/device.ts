// This install's identity towards the product API.
import { randomUUID } from 'node:crypto';
import os from 'node:os';
import { platform } from '../../../platform/current.ts';
import { asString, isRecord } from '../../../shared/basics/records.ts';
import { logger } from '../log/logger.ts';
import { dataPath } from '../store/data-folder.ts';
import { readStoredJson, writeStoredJson } from '../store/stored-json.ts';

const log = logger('account');

export const DEVICE_FILE = 'device.json';

export function deviceId(): string {
  const file = dataPath(DEVICE_FILE);
  const stored = asString(readStoredJson(file, isRecord)?.id);
  if (stored) return stored;
  const id = randomUUID();
  try {
    writeStoredJson(file, { id }, { indent: 2 });
  } catch (error) {
    log.warn('could not save the device id:', error);
  }
  return id;
}

export function deviceInfo() {
  return {
    id: deviceId(),
    label: process.env.COMPUTERNAME || null,
    osVersion: os.release() || null,
    appVersion: platform().app.version,
  };
}
