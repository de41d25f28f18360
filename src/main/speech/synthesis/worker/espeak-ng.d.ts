declare module '@echogarden/espeak-ng-emscripten' {
  const start: () => Promise<import('./phonemes.ts').EspeakModule>;
  export default start;
}
