// Channels of a dictation and of the small windows around it.
import { call } from '../member.ts';

export const clipboard = {
  write: call('clipboard:write', 'text').typed<[text: string], boolean>(),
};
