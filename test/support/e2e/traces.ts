// What planted words have left on the disk, also inside sealed and compressed files.
import { gunzipSync } from 'node:zlib';
import path from 'node:path';
import { readdirSync, readFileSync, statSync } from 'node:fs';
import { unsealBuffer } from '../../../src/main/core/store/sealed.ts';
import { platform } from '../../../src/platform/current.ts';
import { orElse } from '../../../src/shared/basics/attempt.ts';
import { asRecord, asString, parseJson } from '../../../src/shared/basics/records.ts';
import type { Desktop } from './desktop.ts';
import { seed } from './seed.ts';

/** How recordings of every kind begin. */
const SOUND = /^(?:OggS|RIFF.{4}WAVE|fLaC|ID3|\x1aE\xdf\xa3|.{4}ftyp)/s;
const BRACE = '{'.charCodeAt(0);
const RANDOM_ID = /[\da-f-]{36}/;

/** The content as whoever holds the computer's keys can read it. */
function opened(bytes: Buffer): Buffer {
  const { enc, body } = asRecord(bytes[0] === BRACE ? parseJson(bytes.toString()) : null);
  const { encryption } = platform();
  const attempts = [
    () => unsealBuffer(bytes),
    () => gunzipSync(bytes),
    () => (enc === 'dpapi' ? Buffer.from(encryption.decrypt(Buffer.from(asString(body), 'base64'))) : null),
    () => Buffer.from(encryption.decrypt(bytes)),
  ];
  for (const attempt of attempts) {
    const content = orElse(attempt, null);
    if (content) return opened(content);
  }
  return bytes;
}

function tracesIn(file: string, name: string, planted: RegExp): string[] {
  const content = opened(readFileSync(file)).toString('latin1');
  // Without its zeros a text in UTF-16 reads like any other.
  const texts = [name, content, ...(content.includes('\0') ? [content.replaceAll('\0', '')] : [])];
  const found = texts.flatMap((text) => text.match(planted) ?? []);
  return [...found, ...(SOUND.test(content) ? ['sound'] : [])];
}

/** Each file in which the pattern is found, or which is a recording: "notes.json: marmalade". */
export async function tracesOn(desktop: Desktop, planted: RegExp): Promise<string[]> {
  const traces = new Set<string>();
  await seed(desktop, () => {
    for (const folder of [desktop.userData, path.join(desktop.folder, 'temp')])
      for (const name of readdirSync(folder, { recursive: true, encoding: 'utf8' })) {
        const file = path.join(folder, name);
        if (!statSync(file, { throwIfNoEntry: false })?.isFile()) continue;
        for (const trace of tracesIn(file, name, planted))
          traces.add(`${name.replace(RANDOM_ID, '*')}: ${trace.toLowerCase()}`);
      }
  });
  return [...traces].toSorted();
}
