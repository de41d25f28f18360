import { createDecipheriv, hkdfSync } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { failingWith, fileText, setAsideNames } from '../../../../test/support/data-folder.ts';
import type { FakeHost } from '../../../../test/support/fake-host/fake-host.ts';
import { installFakeHost } from '../../../../test/support/fake-host/install.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { SYSTEM_TROUBLES } from '../../../shared/basics/plain-trouble.ts';
import { DAY_MS } from '../../../shared/basics/time.ts';
import { dataPath } from './data-folder.ts';
import { giveUpShutKey, onKeyOpened } from './install-key.ts';
import {
  canSealFiles,
  deriveKey,
  readSealedText,
  replaceSealedFile,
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

/** The next start, with the keyring as it is by then. */
function restart(isLocked = false): FakeHost {
  const folder = path.dirname(path.dirname(dataPath()));
  fs.cpSync(folder, `${folder}-next`, { recursive: true });
  const { host: next, remove } = installFakeHost(`${folder}-next`);
  onTestFinished(remove);
  next.encryption.isLocked = isLocked;
  return next;
}

const texts = () => ['old', 'new'].map((name) => readSealedText(dataPath(name)));

test('a key that does not open is waited for, and should it stay shut another seals what is new', () => {
  writeSealedFile(dataPath('old'), 'from before');
  const key = fs.readFileSync(dataPath('sealing.key'));
  const opened = vi.fn();
  onTestFinished(onKeyOpened(opened));
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());

  const { encryption } = restart(true);
  const write = (name: string) => replaceSealedFile(dataPath(name), 'said now');
  expect(texts).toThrow(SYSTEM_TROUBLES.locked);
  expect(() => write('new')).toThrow(SYSTEM_TROUBLES.locked);
  vi.advanceTimersByTime(61_000);
  write('new');
  expect(() => write('old')).toThrow(SYSTEM_TROUBLES.locked);
  expect(deriveKey('graph/body')).toBeNull();

  encryption.isLocked = false;
  vi.advanceTimersByTime(1000);
  expect(opened).toHaveBeenCalledOnce();
  expect(texts()).toEqual(['from before', 'said now']);
  expect(fs.readFileSync(dataPath('sealing.key'))).toEqual(key);
  restart();
  expect(texts()).toEqual(['from before', 'said now']);
});

test("another account's key gives way after a month, and what it sealed can still be opened there", () => {
  writeSealedFile(dataPath('old'), 'from before');
  restart(true);
  vi.useFakeTimers();
  expect(canSealFiles()).toBe(false);
  vi.advanceTimersByTime(61_000);
  expect(writeSealedFile(dataPath('new'), 'said now')).toBe(true);
  giveUpShutKey();
  expect(deriveKey('any')).toBeNull();
  vi.setSystemTime(Date.now() + 31 * DAY_MS);
  giveUpShutKey();
  expect(deriveKey('any')).not.toBeNull();
  vi.useRealTimers();
  expect(texts()).toEqual([null, 'said now']);
  restart();
  expect(texts()).toEqual(['from before', 'said now']);
});

test('a damaged key comes back from its second copy', () => {
  writeSealedFile(dataPath('old'), 'from before');
  restart();
  fs.writeFileSync(dataPath('sealing.key'), Buffer.alloc(80));
  expect(readSealedText(dataPath('old'))).toBe('from before');
  restart();
  expect(readSealedText(dataPath('old'))).toBe('from before');
});
