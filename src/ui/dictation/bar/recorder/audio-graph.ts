// Each dictation records through an audio graph of its own. The next one is made ahead of time, so that the
// auto-gain module is loaded before the key is pressed.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { listeningContext } from '../../../kit/sound/listening-context.ts';
// oxlint-disable-next-line import/default -- the bundler answers this import with the module's address
import workletUrl from './auto-gain.worklet.ts?worker&url';

export interface AudioGraph {
  context: AudioContext;
  /** False when the auto-gain module could not be loaded. */
  moduleLoaded: Promise<boolean>;
}

let spare: AudioGraph | undefined;

export function logAutoGainOff(error: unknown): void {
  console.warn(`[dictation] automatic volume is off for this dictation: ${errorMessage(error)}`);
}

async function startAutoGainWorklet(context: AudioContext): Promise<boolean> {
  try {
    await context.audioWorklet.addModule(workletUrl);
    return true;
  } catch (error) {
    if (context.state !== 'closed') logAutoGainOff(error);
    return false;
  }
}

function createGraph(): AudioGraph {
  const context = listeningContext();
  return { context, moduleLoaded: startAutoGainWorklet(context) };
}

/** The spare graph is suspended, and does not hold the microphone. */
export function prepareAudioGraph(): void {
  try {
    spare ??= createGraph();
    spare.context.suspend().catch(() => undefined);
  } catch (error) {
    console.warn('[dictation] could not prepare the audio graph:', error);
  }
}

export function takeAudioGraph(): AudioGraph {
  const graph = spare ?? createGraph();
  spare = undefined;
  graph.context.resume().catch(() => undefined);
  return graph;
}
