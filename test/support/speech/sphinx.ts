// A real recogniser behind an OpenAI-compatible transcription route: pocketsphinx, which hears plain English.
import { execFile } from 'node:child_process';
import { mkdtemp, rm, writeFile } from 'node:fs/promises';
import type { IncomingMessage } from 'node:http';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { buffer } from 'node:stream/consumers';
import { promisify } from 'node:util';
import { collapseSpaces } from '../../../src/shared/text/strings.ts';
import { serveOnLoopback } from '../local-api/loopback-server.ts';
import { readSpeechCall } from '../local-api/scripted-provider.ts';

const run = promisify(execFile);

/** In seconds. */
interface HeardSegment {
  text: string;
  start: number;
  end: number;
}

/** The words of a stretch of speech, and then each of them with its times. */
const STRETCH = /^(.+)\n<s> (\S+) [^]*?\n<\/s> \S+ (\S+) /gm;

/** Each stretch of speech up to a pause. */
export async function recogniseSegments(audio: Uint8Array): Promise<HeardSegment[]> {
  const folder = await mkdtemp(path.join(tmpdir(), 'dorvane-sphinx-'));
  const [recording, wav] = [path.join(folder, 'recording'), path.join(folder, 'speech.wav')];
  try {
    await writeFile(recording, audio);
    await run('ffmpeg', ['-v', 'error', '-i', recording, '-ar', '16000', '-ac', '1', '-bitexact', wav]);
    const { stdout } = await run('pocketsphinx_continuous', [
      '-infile',
      wav,
      '-time',
      'yes',
      '-logfn',
      '/dev/null',
    ]);
    return Array.from(stdout.matchAll(STRETCH), ([, text = '', start, end]) => ({
      text: collapseSpaces(text),
      start: Number(start),
      end: Number(end),
    }));
  } finally {
    await rm(folder, { recursive: true, force: true });
  }
}

export async function recognise(audio: Uint8Array): Promise<string> {
  return (await recogniseSegments(audio)).map(({ text }) => text).join(' ');
}

export async function startSphinxProvider(): Promise<{ url: string; close(): Promise<void> }> {
  /** By the clip's bytes. The program sends a clip again that stays unanswered, as on a busy machine. */
  const heard = new Map<string, Promise<string>>();

  async function transcription(request: IncomingMessage): Promise<string> {
    const { audio } = await readSpeechCall(request.headers, await buffer(request));
    const clip = audio.toString('base64');
    const text = heard.get(clip) ?? recognise(audio);
    heard.set(clip, text);
    return JSON.stringify({ text: await text, language: 'english' });
  }

  const { origin, close } = await serveOnLoopback(async (request, response) => {
    if (request.url !== '/v1/audio/transcriptions') return void response.writeHead(404).end();
    await transcription(request).then(
      (answer) => response.writeHead(200, { 'content-type': 'application/json' }).end(answer),
      (error: unknown) => response.writeHead(500).end(String(error)),
    );
  });
  return { url: `${origin}/v1`, close };
}
