// What the program's start and quit need of video rendering.
export { registerVideoMediaScheme } from './media/session.ts';
