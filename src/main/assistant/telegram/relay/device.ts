// The name under which this computer takes the chat's messages.
import { randomUUID } from 'node:crypto';
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import { readWhole, writeFileAtomic } from '../../../core/store/atomic-file.ts';
import { dataPath } from '../../../core/store/data-folder.ts';

const DEVICE_ID = /^[\w-]{8,64}$/;

let known: { file: string; id: string } | undefined;

export function deviceId(): string {
  const file = dataPath('telegram-device.txt');
  if (known?.file === file) return known.id;
  // Under a new name, the messages that wait for this computer would not reach it.
  const stored = readWhole(file)?.toString().trim() ?? '';
  const id = DEVICE_ID.test(stored) ? stored : randomUUID();
  if (id !== stored) bestEffort(() => writeFileAtomic(file, id));
  known = { file, id };
  return id;
}
