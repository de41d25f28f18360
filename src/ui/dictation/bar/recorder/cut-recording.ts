// Takes the ends off an encoded recording, without encoding it anew.

/** `from` and `to` are shares of its sound, of which each packet holds equally much. Throws for what is no WebM. */
export async function cutRecording(recording: Uint8Array, from: number, to: number): Promise<Uint8Array> {
  const {
    BufferSource,
    BufferTarget,
    EncodedAudioPacketSource,
    EncodedPacketSink,
    Input,
    Output,
    WEBM,
    WebMOutputFormat,
  } = await import('mediabunny');
  using input = new Input({ formats: [WEBM], source: new BufferSource(recording) });
  const track = await input.getPrimaryAudioTrack();
  const decoderConfig = await track?.getDecoderConfig();
  if (!track?.codec || !decoderConfig) throw new Error('the recording has no sound');
  const packets = await Array.fromAsync(new EncodedPacketSink(track).packets());
  const kept = packets.slice(Math.round(from * packets.length), Math.round(to * packets.length));

  const target = new BufferTarget();
  const output = new Output({ format: new WebMOutputFormat(), target });
  const source = new EncodedAudioPacketSource(track.codec);
  output.addAudioTrack(source);
  await output.start();
  const startsAt = kept[0]?.timestamp ?? 0;
  for (const packet of kept)
    await source.add(packet.clone({ timestamp: packet.timestamp - startsAt }), { decoderConfig });
  await output.finalize();
  if (!target.buffer) throw new Error('nothing was written');
  return new Uint8Array(target.buffer);
}
