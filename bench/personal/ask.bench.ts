// How soon Ask asks its model, shows what that writes, and finds its way through many meetings and chats.
import { secretMask } from '../../src/main/agent/runs/slots.ts';
import { dataPath } from '../../src/main/core/store/data-folder.ts';
import { writeSealedFile } from '../../src/main/core/store/sealed.ts';
import { askChats } from '../../src/main/personal/ask/chats/ask-chats.ts';
import { retrieve } from '../../src/main/personal/ask/material/from-records.ts';
import { askSources } from '../../src/main/personal/ask/own-records/sources.ts';
import { registerAsk } from '../../src/main/personal/ask/register.ts';
import { graph, startGraph } from '../../src/main/personal/index/process/graph.ts';
import { stopIndex } from '../../src/main/personal/index/register.ts';
import { saveWrap } from '../../src/main/personal/meetings/store/meetings.ts';
import { sleep } from '../../src/shared/basics/time.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { installLocalApi } from '../../test/support/local-api/install.ts';
import { batches, longMeeting, NODES, sentence } from '../fixtures/records.ts';
import { type Figure, longestHold, median, timeRuns } from '../measure.ts';

const MEETINGS = 60;
const CHATS = 300;
const EXCHANGES = 10;
const QUESTIONS = 15;

async function measureQuestions(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  const { provider, stop } = await installLocalApi(host);
  secretMask.fill((text) => text);
  const unregister = registerAsk();
  try {
    await startGraph();
    for (const batch of batches(NODES)) await graph.ingestNow(batch);
    const { meet } = host.openPage();
    const toModel: number[] = [];
    const toPage: number[] = [];
    let sentAt = 0;
    let writtenAt = 0;
    meet.onAskProgress(() => toPage.push(performance.now() - writtenAt));
    provider.chat.always(() => {
      toModel.push(performance.now() - sentAt);
      async function* chunks() {
        writtenAt = performance.now();
        yield '{"answer": "It is on Friday.';
        await sleep(150);
        yield '"}';
      }
      return { chunks: chunks() };
    });
    for (let round = 0; round < QUESTIONS; round++) {
      sentAt = performance.now();
      await meet.askInChat(null, `what did I say about ${sentence(round * 997).slice(0, 30)}`, 'r', false);
    }
    // The first question also learns what the server has.
    const [, ...settled] = toModel;
    return [
      { name: 'from Send to the model, median', value: median(settled), unit: 'ms', goal: 200 },
      { name: 'from a chunk to the page, median', value: median(toPage), unit: 'ms', goal: 100 },
    ];
  } finally {
    unregister();
    await stopIndex();
    await stop();
    remove();
  }
}

async function measureRecords(): Promise<Figure[]> {
  const { remove } = installFakeHost();
  const unregister = registerAsk();
  try {
    for (let number = 0; number < MEETINGS; number++) saveWrap(longMeeting(number));
    const question = `what did we decide about ${sentence(5).slice(0, 40)}`;
    const look = () =>
      retrieve(askSources, { question, context: '', carry: false, now: new Date(), external: [] });
    const [first = NaN] = await timeRuns(1, look);
    const hold = await longestHold(look);

    const at = new Date().toISOString();
    for (let chat = 0; chat < CHATS; chat++) {
      const turns = Array.from({ length: EXCHANGES }, (_, turn) => [
        { id: `q${turn}`, role: 'user', text: sentence(chat + turn), citations: [], at },
        { id: `a${turn}`, role: 'assistant', text: sentence(chat * 7 + turn).repeat(3), citations: [], at },
      ]).flat();
      const id = `chat-${chat}`;
      writeSealedFile(dataPath('ask-chats', `${id}.chat`), JSON.stringify({ id, updatedAt: at, turns }));
    }
    let listed = 0;
    const listHold = await longestHold(async () => {
      const start = performance.now();
      await askChats().list();
      listed = performance.now() - start;
    });
    await sleep(500);
    const searches = await timeRuns(20, () => askChats().list('w1x harbour'));
    return [
      { name: '60 long meetings without the index', value: first, unit: 'ms', goal: 1000 },
      { name: 'their longest hold of the main process', value: hold, unit: 'ms', goal: 50 },
      { name: 'the first list of 300 chats', value: listed, unit: 'ms', goal: 200 },
      { name: 'its longest hold of the main process', value: listHold, unit: 'ms', goal: 50 },
      { name: 'a search through them, median', value: median(searches), unit: 'ms', goal: 30 },
    ];
  } finally {
    unregister();
    remove();
  }
}

export default async function measure(): Promise<Figure[]> {
  return [...(await measureQuestions()), ...(await measureRecords())];
}
