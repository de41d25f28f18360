// The guards and the stitching run on the main process while the user waits or is still talking.
import { mergeAnswer } from '../../src/main/speech/cleanup/guards/merge/merge-answer.ts';
import { misheardVocabulary } from '../../src/main/speech/cleanup/misheard/vocabulary.ts';
import { advance } from '../../src/main/speech/cleanup/pieces/advance.ts';
import { withoutArtefacts } from '../../src/main/speech/cleanup/pieces/read-piece.ts';
import { ChunkSession } from '../../src/main/speech/cleanup/pieces/session.ts';
import { getSettings } from '../../src/main/core/store/settings.ts';
import { COMMON_WORDS } from '../../src/main/language/text/words/lists/common.ts';
import { warmWords } from '../../src/main/language/text/words/warm.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { installLocalApi } from '../../test/support/local-api/install.ts';
import {
  cleanAtRelease,
  DICTATED,
  SPOILED_ANSWERS,
  STALLED,
} from '../../test/support/dictation/spoiled-cleanups.ts';
import { type Benchmark, type Figure, median, timeRuns } from '../measure.ts';

const WORDS = [...COMMON_WORDS];
/** Twenty minutes at 150 words a minute, in the shortest pieces that the recorder aims for. */
const PIECES = 240;
const WORDS_PER_PIECE = 13;
const OVERLAP_WORDS = 4;
/** A timer fires a little late. */
const TIMER_SLACK_MS = 25;

function speech(count: number): string[] {
  let seed = 1;
  return Array.from({ length: count }, (_, at) => {
    seed = (seed * 48_271) % 2_147_483_647;
    return `${WORDS[seed % WORDS.length]}${at % 15 === 14 ? '.' : ''}`;
  });
}

async function guardFigures(): Promise<Figure[]> {
  const words = speech(1450);
  const said = words.flatMap((word, at) => (at % 29 === 0 ? ['um', word] : word)).join(' ');
  const vocabulary = misheardVocabulary([]);
  const answers = {
    'a clean answer': words,
    'ten words replaced': words.map((word, at) => (at % 145 === 7 ? 'lantern' : word)),
    'a sentence put back': words.toSpliced(600, 15),
  };
  const figures: Figure[] = [];
  for (const [name, answer] of Object.entries(answers)) {
    const text = answer.join(' ');
    const times = await timeRuns(15, () => mergeAnswer(said, text, { vocabulary }));
    figures.push({ name: `mergeAnswer, 1,500 words, ${name}`, value: median(times), unit: 'ms', goal: 30 });
  }
  return figures;
}

async function pieceFigure(name: string, overlapWords: number): Promise<Figure> {
  const words = speech(PIECES * WORDS_PER_PIECE);
  const idle = () => Promise.resolve(null);
  const session = new ChunkSession('bench', idle, idle);
  for (let index = 0; index < PIECES; index++) {
    const start = index * WORDS_PER_PIECE;
    const text = words.slice(Math.max(0, start - overlapWords), start + WORDS_PER_PIECE).join(' ');
    session.parts.push({ index, text, hardCut: true, overlapMs: 1250 });
  }
  const times = await timeRuns(25, () => {
    withoutArtefacts(PIECES - 1, session.parts.at(-1)?.text ?? '');
    advance(session);
  });
  return { name: `adding a piece to 20 minutes, ${name}`, value: median(times), unit: 'ms', goal: 10 };
}

async function fallbackFigures(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  const api = await installLocalApi(host);
  const figures: Figure[] = [];
  try {
    for (const [name, answer] of Object.entries({ 'a stalled stream': STALLED, ...SPOILED_ANSWERS })) {
      api.provider.chat.always(answer);
      const start = performance.now();
      const { text, allowedMs } = await cleanAtRelease({ ...getSettings(), correctionMode: 'fast' });
      const value = performance.now() - start;
      if (text !== DICTATED) throw new Error(`After ${name}, the spoken words were not delivered.`);
      figures.push({
        name: `spoken words after ${name}`,
        value,
        unit: 'ms',
        goal: allowedMs + TIMER_SLACK_MS,
      });
    }
  } finally {
    await api.stop();
    remove();
  }
  return figures;
}

const benchmark: Benchmark = async () => {
  await warmWords();
  return [
    ...(await guardFigures()),
    await pieceFigure('seams that merge', OVERLAP_WORDS),
    await pieceFigure('no seam resolved', 0),
    ...(await fallbackFigures()),
  ];
};

export default benchmark;
