// The package brings no types.
declare module 'fft.js' {
  export default class FFT {
    constructor(size: number);
    /** Room for one spectrum: a real and an imaginary part for each bin. */
    createComplexArray(): number[];
    /** Fills the first half of `spectrum`. */
    realTransform(spectrum: number[], samples: ArrayLike<number>): void;
  }
}
