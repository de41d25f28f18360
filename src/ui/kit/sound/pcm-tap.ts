// Streams the raw samples of a source to the page.
// The bundler answers this import with the module's address.
import workletUrl from './pcm-hop.worklet.ts?worker&url';

/** Calls `onBlock` with every `samples` samples, until the context is closed. */
export async function tapSamples(
  context: AudioContext,
  stream: MediaStream,
  samples: number,
  onBlock: (block: Float32Array) => void,
): Promise<void> {
  await context.audioWorklet.addModule(workletUrl);
  const tap = new AudioWorkletNode(context, 'pcm-hop', { processorOptions: { samples } });
  tap.port.addEventListener('message', ({ data }: MessageEvent<Float32Array>) => onBlock(data));
  tap.port.start();
  // Only a node that leads to the output is run, so it leads there in silence.
  const silence = new GainNode(context, { gain: 0 });
  context.createMediaStreamSource(stream).connect(tap).connect(silence).connect(context.destination);
}
