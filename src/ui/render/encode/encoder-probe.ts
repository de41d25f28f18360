// Finds an encoder configuration that really works here, by encoding two grey frames with each in turn.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { within } from '../../../shared/basics/time.ts';
import { h264Level, type H264Profile, levelDigits, PROFILES, videoEncoderConfig } from './h264.ts';

export interface ProbeResult {
  config: VideoEncoderConfig;
  hardware: boolean;
  profile: H264Profile;
  /** One line for each configuration that failed before this one. */
  tried: string[];
}

const TEST_LIMIT_MS = 8000;
const TEST_TIMES_US = [0, 33_333];
const GREY = 128;

function greyFrame({ width, height }: VideoEncoderConfig, timestamp: number): VideoFrame {
  const pixels = new Uint8Array(width * height * 4).fill(GREY);
  return new VideoFrame(pixels, {
    format: 'BGRA',
    codedWidth: width,
    codedHeight: height,
    timestamp,
    duration: TEST_TIMES_US[1],
  });
}

async function encodeGrey(encoder: VideoEncoder, config: VideoEncoderConfig): Promise<void> {
  encoder.configure(config);
  for (const timestamp of TEST_TIMES_US) {
    const frame = greyFrame(config, timestamp);
    encoder.encode(frame, { keyFrame: timestamp === 0 });
    frame.close();
  }
  await encoder.flush();
}

/** Why the configuration does not work, or the empty text when it does. */
async function faultOf(config: VideoEncoderConfig): Promise<string> {
  try {
    const { supported } = await VideoEncoder.isConfigSupported(config);
    if (!supported) return 'not supported';
  } catch (error) {
    return `refused: ${errorMessage(error)}`;
  }

  let fault = '';
  let bytes = 0;
  let hasDescription = false;
  const encoder = new VideoEncoder({
    output: (chunk, metadata) => {
      bytes += chunk.byteLength;
      hasDescription ||= metadata?.decoderConfig?.description !== undefined;
    },
    error: ({ message }) => (fault ||= message),
  });
  const encoded = encodeGrey(encoder, config).then(
    () => true,
    (error: unknown) => {
      fault ||= errorMessage(error);
      return true;
    },
  );
  const isInTime = await within(TEST_LIMIT_MS, encoded, false);
  if (encoder.state !== 'closed') encoder.close();
  if (!isInTime) return 'timed out';
  return fault || (bytes === 0 ? 'produced nothing' : hasDescription ? '' : 'no decoder description');
}

/** Software first: it is the same everywhere. Undefined when nothing works. */
export async function probeEncoder(
  width: number,
  height: number,
  fps: number,
  mostBitrate?: number,
): Promise<ProbeResult | undefined> {
  const level = levelDigits(h264Level(width, height, fps));
  const inSoftware = PROFILES.map(([profile, prefix]) => ({ profile, prefix, hardware: false }));
  const inHardware = PROFILES.filter(([profile]) => profile !== 'baseline').map(([profile, prefix]) => ({
    profile,
    prefix,
    hardware: true,
  }));
  const tried: string[] = [];
  for (const { profile, prefix, hardware } of [...inSoftware, ...inHardware]) {
    const config = videoEncoderConfig(width, height, fps, prefix + level, hardware, mostBitrate);
    const start = performance.now();
    const fault = await faultOf(config);
    if (!fault) return { config, hardware, profile, tried };
    const tookMs = Math.round(performance.now() - start);
    tried.push(`${config.codec} ${hardware ? 'hardware' : 'software'}: ${fault} (${tookMs} ms)`);
  }
  return undefined;
}
