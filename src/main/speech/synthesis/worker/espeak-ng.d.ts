declare module '@echogarden/espeak-ng-emscripten' {
  const start: () => Promise<import('./espeak.ts').EspeakModule>;
  export default start;
}
