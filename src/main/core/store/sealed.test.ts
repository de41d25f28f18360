import { createDecipheriv, hkdfSync } from 'node:crypto';
import fs from 'node:fs';
import { expect, test, vi } from 'vitest';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import { failingWith, fileText, setAsideNames } from '../../../../test/support/data-folder.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { dataPath } from './data-folder.ts';
import {
  canSealFiles,
  deriveKey,
  readSealedText,
  sealBuffer,
  unsealBuffer,
  writeSealedFile,
} from './sealed.ts';

const host = useFakeHost();
const storedKey = () =>
  Buffer.from(host().encryption.decrypt(fs.readFileSync(dataPath('sealing.key'))), 'base64');
const storeKey = (key: Buffer) =>
  fs.writeFileSync(dataPath('sealing.key'), host().encryption.encrypt(key.toString('base64')));

test('a sealed file opens with plain AES-GCM, from its format alone', () => {
  const file = dataPath('chats', 'one.sealed');
  expect(writeSealedFile(file, 'سري للغاية')).toBe(true);
  const bytes = fs.readFileSync(file);
  const decipher = createDecipheriv('aes-256-gcm', storedKey(), bytes.subarray(4, 16)).setAuthTag(
    bytes.subarray(16, 32),
  );
  expect(bytes.toString('ascii', 0, 4)).toBe('DVS1');
  expect(Buffer.concat([decipher.update(bytes.subarray(32)), decipher.final()]).toString()).toBe(
    'سري للغاية',
  );
  expect(readSealedText(file)).toBe('سري للغاية');
  if (process.platform !== 'win32')
    expect([file, dataPath('sealing.key')].map((each) => fs.statSync(each).mode & 0o777)).toEqual([
      0o600, 0o600,
    ]);
});

test('any flipped or missing byte gives null', () => {
  const sealed = sealBuffer('private')!;
  for (const [index, byte] of sealed.entries()) {
    expect(unsealBuffer(sealed.with(index, byte ^ 1))).toBeNull();
    expect(unsealBuffer(sealed.subarray(0, index))).toBeNull();
  }
  expect(sealBuffer('private')).not.toEqual(sealed);
  expect(unsealBuffer(sealBuffer('')!)).toHaveLength(0);
});

test('a file that could not be opened is set aside by the next write', () => {
  fs.writeFileSync(dataPath('one.sealed'), 'DVS1 and so on');
  expect(readSealedText(dataPath('one.sealed'))).toBeNull();
  for (const text of ['new', 'newer']) writeSealedFile(dataPath('one.sealed'), text);
  expect(setAsideNames('one.sealed').map(fileText)).toEqual(['DVS1 and so on']);
  expect(readSealedText(dataPath('one.sealed'))).toBe('newer');
});

test('derived keys follow from the install key and the purpose', () => {
  const key = Buffer.alloc(32, 1);
  storeKey(key);
  expect(deriveKey('graph/body')).toEqual(
    Buffer.from(hkdfSync('sha256', key, 'dorvane-sealed-v1', 'dorvane/graph/body', 32)),
  );
});

test("without the system's encryption nothing is written, until it is there", () => {
  host().encryption.available = false;
  expect([canSealFiles(), writeSealedFile(dataPath('one'), 'text'), deriveKey('any')]).toEqual([
    false,
    false,
    null,
  ]);
  expect(fs.readdirSync(dataPath())).toEqual([]);
  host().encryption.available = true;
  expect(canSealFiles()).toBe(true);
});

test('a key file that cannot be read for the moment is never replaced', () => {
  const key = Buffer.alloc(32, 1);
  storeKey(key);
  vi.spyOn(fs, 'readFileSync').mockImplementationOnce(failingWith('EIO'));
  expect([canSealFiles(), canSealFiles()]).toEqual([false, true]);
  expect(storedKey()).toEqual(key);
});

test("another account's key is set aside", () => {
  const lines = consoleLines();
  storeKey(Buffer.alloc(32, 1));
  const foreign = fs.readFileSync(dataPath('sealing.key'));
  host().encryption.key = Buffer.alloc(32, 9);
  expect(canSealFiles()).toBe(true);
  expect(setAsideNames('sealing.key').map((name) => fs.readFileSync(dataPath(name)))).toEqual([foreign]);
  expect(lines).toEqual(['[sealed] the install key could not be read on this account — starting a new one']);
});
