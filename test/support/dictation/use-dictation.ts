// Gives every test of a file a signed-in program that can dictate.
import { afterEach, beforeEach } from 'vitest';
import { setIncognito } from '../../../src/main/core/store/incognito.ts';
import { HELPER_COMMANDS } from '../../../src/main/core/win32/commands.ts';
import { registerDictation, stopDictationService } from '../../../src/main/dictation/register.ts';
import { registerLexicon } from '../../../src/main/language/lexicon/register.ts';
import { shutdownLocalCorrect } from '../../../src/main/language/text/grammar/local-correct.ts';
import { stopTranscription } from '../../../src/main/speech/transcription/register.ts';
import { DictationRoad } from './dictation-road.ts';
import { useHelperPeer } from '../helper-peer/use-helper-peer.ts';
import { useLocalApi } from '../local-api/use-local-api.ts';

/** These are given about a second, which a busy machine can miss. A dictation then has no field to go to. */
const QUICK_READS = ['ctx', 'field', 'fg'] as const;
const PATIENT_MS = 10_000;

/** In place of `useLocalApi` and `useHelperPeer`. */
export function useDictation(): () => DictationRoad {
  const api = useLocalApi();
  const peer = useHelperPeer();
  let road: DictationRoad;
  beforeEach(() => {
    for (const read of QUICK_READS) Object.assign(HELPER_COMMANDS[read], { timeoutMs: PATIENT_MS });
    registerLexicon();
    registerDictation();
    road = new DictationRoad(api(), peer());
  });
  afterEach(async () => {
    setIncognito(false);
    stopDictationService();
    shutdownLocalCorrect();
    await stopTranscription();
  });
  return () => road;
}
