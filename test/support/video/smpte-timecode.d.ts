// The part of this package that the tests use. It has no types of its own.
declare module 'smpte-timecode' {
  export default class Timecode {
    constructor(timecode: string, frameRate: number, dropFrame: boolean);
    readonly frameCount: number;
  }
}
