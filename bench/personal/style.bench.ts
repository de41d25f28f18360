// How long the measuring of the user's texts holds the program up, and the reading of a large export file.
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { registerMemory } from '../../src/main/agent/memory/register.ts';
import { registerStyle } from '../../src/main/personal/style/register.ts';
import { runFileImport } from '../../src/main/personal/style/review/given-text.ts';
import { measureVoice, type VoiceSample } from '../../src/main/personal/style/voice/measure.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { sentence } from '../fixtures/records.ts';
import { type Figure, median, timeRuns } from '../measure.ts';

const TEXTS = 600;
const EXPORT_BYTES = 20_000_000;
const CHAT_CHARS = 2000;

/** As long as dictations are. */
function dictations(): VoiceSample[] {
  return Array.from({ length: TEXTS }, (_, at) => ({
    text: `${sentence(at)}. ${sentence(at + TEXTS)}!`,
    source: 'dictation',
  }));
}

/** ChatGPT's archive: many chats, and among them what it was told of the user. */
function chatgptArchive(): string {
  const message = (type: string, text: string) => ({
    message: { content: { content_type: type, parts: [text] } },
  });
  const chat = sentence(7).repeat(Math.ceil(CHAT_CHARS / sentence(7).length));
  const conversations = Array.from({ length: EXPORT_BYTES / CHAT_CHARS }, (_, at) => ({
    mapping: {
      chat: message('text', chat.slice(0, CHAT_CHARS)),
      ...(at % 50 === 0 && { memory: message('model_set_context', `Likes ${sentence(at)}`) }),
    },
  }));
  return JSON.stringify(conversations);
}

export default async function style(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  const undos = [registerMemory(), registerStyle()];
  try {
    const samples = dictations();
    const measuring = await timeRuns(9, () => measureVoice(samples));
    const file = path.join(host.app.paths.temp, 'conversations.json');
    writeFileSync(file, chatgptArchive());
    const reading = await timeRuns(5, () => runFileImport('chatgpt', file));
    return [
      { name: `measuring ${TEXTS} texts, median`, value: median(measuring), unit: 'ms', goal: 30 },
      { name: 'a 20 MB export file, median', value: median(reading), unit: 'ms', goal: 500 },
    ];
  } finally {
    for (const undo of undos) undo();
    remove();
  }
}
