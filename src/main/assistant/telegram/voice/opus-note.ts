// Opus sound in an Ogg file, which is what Telegram shows as a voice note.
import type { EncodedPacket } from 'mediabunny';
import { openMedia } from '../../../../shared/media/open-media.ts';

export const OPUS_RATE = 48_000;

export interface OpusSound {
  packets: EncodedPacket[];
  /** The encoder's own description of them. */
  head: AllowSharedBufferSource | undefined;
}

export async function oggOf({ packets, head }: OpusSound): Promise<Uint8Array> {
  const { BufferTarget, EncodedAudioPacketSource, OggOutputFormat, Output } = await import('mediabunny');
  const target = new BufferTarget();
  const output = new Output({ format: new OggOutputFormat(), target });
  const source = new EncodedAudioPacketSource('opus');
  output.addAudioTrack(source);
  await output.start();
  const decoderConfig = { codec: 'opus', sampleRate: OPUS_RATE, numberOfChannels: 1, description: head };
  for (const packet of packets) await source.add(packet, { decoderConfig });
  await output.finalize();
  if (packets.length === 0 || !target.buffer) throw new Error('there is no sound for the voice note');
  return new Uint8Array(target.buffer);
}

/** What a page's recorder has written, whatever the container. Null without Opus sound. */
export async function opusIn(recording: Uint8Array): Promise<OpusSound | null> {
  const { EncodedPacketSink } = await import('mediabunny');
  using input = await openMedia(({ BufferSource }) => new BufferSource(recording));
  const track = await input.getPrimaryAudioTrack().catch(() => null);
  if ((await track?.getCodec()) !== 'opus' || !track) return null;
  const packets = await Array.fromAsync(new EncodedPacketSink(track).packets());
  return { packets, head: (await track.getDecoderConfig())?.description };
}
