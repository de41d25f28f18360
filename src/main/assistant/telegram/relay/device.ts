// The name under which this computer takes the chat's messages.
import { randomUUID } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { bestEffort, orElse } from '../../../../shared/basics/attempt.ts';
import { writeFileAtomic } from '../../../core/store/atomic-file.ts';
import { dataPath } from '../../../core/store/data-folder.ts';

const DEVICE_ID = /^[\w-]{8,64}$/;

let known: { file: string; id: string } | undefined;

export function deviceId(): string {
  const file = dataPath('telegram-device.txt');
  if (known?.file === file) return known.id;
  const stored = orElse(() => readFileSync(file, 'utf8').trim(), '');
  const id = DEVICE_ID.test(stored) ? stored : randomUUID();
  if (id !== stored) bestEffort(() => writeFileAtomic(file, id));
  known = { file, id };
  return id;
}
