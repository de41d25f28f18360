// Which codec a video's sound gets: AAC where the web view can encode it, else Opus.

export const AUDIO_BITRATE = 192_000;

const AUDIO_CODECS = ['mp4a.40.2', 'opus'] as const;
type AudioCodec = (typeof AUDIO_CODECS)[number];

export interface AudioChoice {
  codec: AudioCodec;
  config: AudioEncoderConfig;
}

/** Undefined when no codec is supported: the video then has no sound. */
export async function pickAudioCodec(
  sampleRate: number,
  channels: number,
  bitrate = AUDIO_BITRATE,
): Promise<AudioChoice | undefined> {
  for (const codec of AUDIO_CODECS) {
    const config = { codec, sampleRate, numberOfChannels: channels, bitrate };
    const answer = await AudioEncoder.isConfigSupported(config).catch(() => undefined);
    if (answer?.supported) return { codec, config };
  }
  return undefined;
}
