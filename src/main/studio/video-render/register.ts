// What the program's start and quit need of video rendering.
export { stopVideoRender } from './export/active.ts';
export { registerVideoMediaScheme } from './media/session.ts';
