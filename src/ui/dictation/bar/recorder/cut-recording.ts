// Takes the ends off an encoded recording, without encoding it anew.

/** Where the recording has these bytes, from its beginning to their end. */
function upTo(recording: Uint8Array, bytes: Uint8Array): Uint8Array {
  let at = recording.length - bytes.length;
  while (at >= 0 && bytes.some((byte, offset) => recording[at + offset] !== byte)) at--;
  if (at < 0) throw new Error('the recording does not hold its own sound');
  return recording.slice(0, at + bytes.length);
}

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
  const first = Math.round(from * packets.length);
  const kept = packets.slice(first, Math.round(to * packets.length));
  const last = kept.at(-1);
  // Recorders write as they go, so their files may end anywhere.
  if (first === 0 && last) return upTo(recording, last.data);

  const target = new BufferTarget();
  const output = new Output({ format: new WebMOutputFormat({ appendOnly: true }), target });
  const source = new EncodedAudioPacketSource(track.codec);
  output.addAudioTrack(source);
  // The same sound is the same file, whenever it is cut.
  output.setMetadataTags({ creationTime: null });
  await output.start();
  const startsAt = kept[0]?.timestamp ?? 0;
  for (const packet of kept)
    await source.add(packet.clone({ timestamp: packet.timestamp - startsAt }), { decoderConfig });
  await output.finalize();
  if (!target.buffer) throw new Error('nothing was written');
  return new Uint8Array(target.buffer);
}
