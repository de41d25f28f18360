// Writes the MP4 file of an export: the whole sound first, then each frame as it comes. Room is kept in front for the
// index, so that the video plays before it has been read to its end.
import type { VideoFacts } from '../../../shared/video-render/port-messages.ts';
import { SOUND_RATE } from '../sound/filters.ts';
import { SOUND_CHANNELS } from '../sound/mixer.ts';

const KEY_FRAME_SECONDS = 2;
const SOUND_BITRATE = 192_000;
const SOUND_PACKET = 1024;
/** What an encoder puts before and after the sound. */
const MORE_PACKETS = 8;

interface Mp4Options extends Pick<VideoFacts, 'fps'> {
  totalFrames: number;
  encoder: VideoEncoderConfig;
  /** Undefined for a silent video. */
  sound: AudioBuffer | undefined;
  soundBitrate?: number;
  write(bytes: Uint8Array, position: number): void;
}

export interface Mp4File {
  /** Closes the frame, and resolves once there is room for the next one. */
  add(frame: VideoFrame): Promise<void>;
  finish(): Promise<void>;
  cancel(): Promise<void>;
}

export async function startMp4(options: Mp4Options): Promise<Mp4File> {
  const { fps, totalFrames, encoder, sound, soundBitrate = SOUND_BITRATE, write } = options;
  const library = await import('mediabunny');
  const { AudioBufferSource, Mp4OutputFormat, Output, Quality, StreamTarget, VideoSampleSource } = library;
  const output = new Output({
    format: new Mp4OutputFormat({ fastStart: 'reserve' }),
    target: new StreamTarget(new WritableStream({ write: ({ data, position }) => write(data, position) })),
  });
  output.setMetadataTags({ creationTime: null });

  const { codec, bitrate = 0, hardwareAcceleration } = encoder;
  const pictures = new VideoSampleSource({
    codec: 'avc',
    fullCodecString: codec,
    hardwareAcceleration,
    quality: new Quality({ bitrate, bitrateMode: 'variable' }),
    keyFrameInterval: KEY_FRAME_SECONDS,
  });
  output.addVideoTrack(pictures, { frameRate: fps, maximumPacketCount: totalFrames });

  const quality = new Quality({ bitrate: soundBitrate });
  const sounds = new AudioBufferSource({ codec: 'aac', quality });
  if (sound) {
    // Chromium has no AAC encoder of its own, and Windows has none without its media features.
    const wanted = { numberOfChannels: SOUND_CHANNELS, sampleRate: SOUND_RATE, quality };
    if (!(await library.canEncodeAudio('aac', wanted)))
      (await import('@mediabunny/aac-encoder')).registerAacEncoder();
    const maximumPacketCount = Math.ceil(sound.length / SOUND_PACKET) + MORE_PACKETS;
    output.addAudioTrack(sounds, { maximumPacketCount });
  }
  await output.start();
  if (sound) {
    await sounds.add(sound);
    // The pictures would wait for more of it.
    sounds.close();
  }
  return {
    async add(frame) {
      using picture = new library.VideoSample(frame);
      await pictures.add(picture);
    },
    finish: () => output.finalize(),
    cancel: () => output.cancel(),
  };
}
