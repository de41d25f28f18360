// What both ways of getting at a recording's frames share.

export type Rotation = 0 | 90 | 180 | 270;

export interface FootageDecoder {
  kind: 'webcodecs' | 'seek';
  width: number;
  height: number;
  /** 0 when the recording does not say. */
  durationMs: number;
  /** How far its pictures are to be turned to stand upright. */
  rotation: Rotation;
  /**
   * The picture that the recording shows at a time, or the next one where it shows that since before `fromMs`. It stays
   * good until the next call.
   */
  frameAt(ms: number, fromMs?: number): Promise<VideoFrame | HTMLVideoElement>;
  close(): void;
}

/** Of its pictures, once they are turned. */
export function uprightSize({ width, height, rotation }: FootageDecoder): [width: number, height: number] {
  return rotation % 180 === 0 ? [width, height] : [height, width];
}
