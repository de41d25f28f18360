// Takes a stretch out of an encoded recording, without encoding it anew.
import type { AudioCodec, EncodedPacket } from 'mediabunny';

/** Each packet holds equally much sound. */
export interface Stretch {
  packets: EncodedPacket[];
  codec: AudioCodec;
  decoderConfig: AudioDecoderConfig;
}

/** What was recorded after the packet of that time, or everything. Throws for what is no WebM. */
export async function stretchAfter(recording: Uint8Array, time: number | undefined): Promise<Stretch> {
  const { BufferSource, EncodedPacketSink, Input, WEBM } = await import('mediabunny');
  using input = new Input({ formats: [WEBM], source: new BufferSource(recording) });
  const track = await input.getPrimaryAudioTrack();
  const decoderConfig = await track?.getDecoderConfig();
  if (!track?.codec || !decoderConfig) throw new Error('the recording has no sound');
  const sink = new EncodedPacketSink(track);
  const last = time === undefined ? null : await sink.getPacket(time);
  const first = last ? await sink.getNextPacket(last) : await sink.getFirstPacket();
  const packets = first ? await Array.fromAsync(sink.packets(first)) : [];
  return { packets, codec: track.codec, decoderConfig };
}

/** The same stretch is the same file, whenever it is taken. */
export async function recordingOf({ packets, codec, decoderConfig }: Stretch): Promise<Uint8Array> {
  const { BufferTarget, EncodedAudioPacketSource, Output, WebMOutputFormat } = await import('mediabunny');
  const target = new BufferTarget();
  const output = new Output({ format: new WebMOutputFormat({ appendOnly: true }), target });
  const source = new EncodedAudioPacketSource(codec);
  output.addAudioTrack(source);
  output.setMetadataTags({ creationTime: null });
  await output.start();
  const startsAt = packets[0]?.timestamp ?? 0;
  for (const packet of packets)
    await source.add(packet.clone({ timestamp: packet.timestamp - startsAt }), { decoderConfig });
  await output.finalize();
  if (!target.buffer) throw new Error('nothing was written');
  return new Uint8Array(target.buffer);
}
