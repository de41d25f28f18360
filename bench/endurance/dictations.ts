// One dictation from key to key, and what each fault does to it.
import { dictationInFlight } from '../../src/main/core/lifecycle/activity.ts';
import { setSettings } from '../../src/main/core/store/settings.ts';
import { dictationState } from '../../src/main/dictation/session/state.ts';
import { errorMessage } from '../../src/shared/basics/errors.ts';
import { sleep } from '../../src/shared/basics/time.ts';
import { until } from '../../test/support/e2e/processes.ts';
import type { ScriptedReply } from '../../test/support/local-api/scripted-reply.ts';
import type { Microphone } from './bar-page.ts';
import type { Ledger } from './ledger.ts';
import type { DictationFault, PlannedDictation } from './plan.ts';
import type { Program } from './program.ts';
import type { Spoiler } from './provider-script.ts';

/** Far less than a speaker takes, so that pieces are often still in the air at the key. */
const PIECE_SPOKEN_MS = 40;
/** Past a clip's usual deadline. Just after other failures the program waits up to a minute, and outlasts it. */
const LONG_STALL_MS = 16_000;

const DOWN = { status: 503 };
const SILENT: ScriptedReply = { ending: 'stall' };
const HALF_AN_ANSWER: ScriptedReply = { body: '{"text":"My bro', ending: 'stall' };

interface Mishap {
  /** Asked for each upload, of this dictation or a kept one, until this dictation has ended. */
  speech?: Spoiler<[sentence: number]>;
  cleanUp?: Spoiler;
  /** Before the last piece. */
  whileSpeaking?: () => unknown;
  /** The last piece is never spoken. */
  endsRecording?: boolean;
  /** Once the recording has been handed in. */
  whileTranscribing?: () => unknown;
}

function once(spoil: Spoiler): Spoiler {
  let spent = false;
  return () => {
    if (spent) return undefined;
    spent = true;
    return spoil();
  };
}

function throughALongStall(reply: ScriptedReply): Spoiler {
  const endsAt = Date.now() + LONG_STALL_MS;
  return () => (Date.now() < endsAt ? reply : undefined);
}

function mishapsOf(program: Program, { sentences }: PlannedDictation): Record<DictationFault, Mishap> {
  const { bar, desktop } = program;
  const downFor = (chosen?: number) => (sentence: number) => (sentence === chosen ? DOWN : undefined);
  return {
    none: {},
    'speech: 503 once': { speech: once(() => DOWN) },
    'speech: 429 once': { speech: once(() => ({ status: 429, headers: { 'retry-after': '1' } })) },
    'speech: connection cut once': { speech: once(() => ({ ending: 'cut' })) },
    'speech: nonsense once': { speech: once(() => ({ body: '<html>Welcome to the hotel</html>' })) },
    'speech: silent once': { speech: once(() => SILENT) },
    'speech: half an answer once': { speech: once(() => HALF_AN_ANSWER) },
    'speech: down': { speech: () => DOWN },
    'speech: down for the first piece': { speech: downFor(sentences[0]) },
    'speech: down for the last piece': { speech: downFor(sentences.at(-1)) },
    'speech: silent': { speech: throughALongStall(SILENT) },
    'speech: half answers': { speech: throughALongStall(HALF_AN_ANSWER) },
    'clean-up: 500': { cleanUp: () => ({ status: 500 }) },
    'clean-up: cut off': { cleanUp: () => ({ chunks: ['My brother '], ending: 'cut' }) },
    'clean-up: silent': { cleanUp: () => SILENT },
    'local API killed': { speech: once(() => program.worker('local-api')?.kill()) },
    'grammar checker killed': { whileTranscribing: () => program.worker('grammar')?.kill() },
    'helper killed while speaking': { whileSpeaking: () => desktop.helper.crash() },
    'helper killed in the paste': { whileSpeaking: () => (desktop.helperDiesInPaste = true) },
    'bar crashes while speaking': { whileSpeaking: () => bar.crash(), endsRecording: true },
    'bar crashes while transcribing': { whileTranscribing: () => bar.crash() },
    'main window crashes': { whileSpeaking: async () => (await program.window('main-window')).crash() },
    discarded: { whileSpeaking: () => bar.recorder?.cancel(), endsRecording: true },
  };
}

function isReady({ bar }: Program): boolean {
  const state = bar.recorder?.snapshot().state;
  return !dictationInFlight() && (state === 'idle' || state === 'done' || state === 'error');
}

async function startRecording({ host, bar, desktop }: Program): Promise<Microphone> {
  // The user goes back to the other program, should a window of ours have come to the front.
  for (const window of host.windows.all()) window.blur();
  bar.microphone = undefined;
  desktop.pressHotkey();
  return until('the recording to start', () => (dictationState.recordingActive ? bar.microphone : undefined));
}

async function speak(program: Program, dictation: PlannedDictation, ledger: Ledger, mishap: Mishap) {
  const { sentences, endsInPause } = dictation;
  const microphone = await startRecording(program);
  const handedIn = sentences.slice(0, mishap.endsRecording ? -1 : undefined);
  ledger.spoke(dictation, handedIn, microphone.sessionId);
  for (const sentence of sentences.slice(0, -1)) {
    await microphone.sayPiece(sentence);
    await sleep(PIECE_SPOKEN_MS);
  }
  await mishap.whileSpeaking?.();
  if (mishap.endsRecording) return;

  await microphone.sayLast(sentences.at(-1) ?? 0, endsInPause);
  await sleep(PIECE_SPOKEN_MS);
  program.desktop.pressHotkey();
  // The bar hands in its recording within this turn of the event loop.
  await sleep(0);
  mishap.whileTranscribing?.();
}

export async function dictateOnce(
  program: Program,
  dictation: PlannedDictation,
  ledger: Ledger,
): Promise<void> {
  const { number, fault, latencyMs, cleanedByModel } = dictation;
  const mishap = mishapsOf(program, dictation)[fault];
  console.log(`[endurance] dictation ${number}: ${fault}`);
  setSettings({ correctionMode: cleanedByModel ? 'fast' : 'instant' });
  Object.assign(program.script, { latencyMs, speech: mishap.speech, cleanUp: mishap.cleanUp });
  program.desktop.pasteMs = latencyMs;
  try {
    await speak(program, dictation, ledger, mishap);
    await until('the bar to be ready again', () => isReady(program));
  } catch (error) {
    ledger.note('stuck', `dictation ${number} (${fault})`, errorMessage(error));
    // What the user would do, so that one stuck dictation does not count against all the later ones.
    program.bar.recorder?.cancel();
  }
  Object.assign(program.script, { speech: undefined, cleanUp: undefined });
}
