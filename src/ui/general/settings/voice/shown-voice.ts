// What the main process says of the agent's voice, in the user's language.
import { shownBy } from '../../../kit/language/shown-sentences.ts';
import VOICE_TEXTS from './agent-voice.ar.ts';

export const shownVoice = shownBy(VOICE_TEXTS);
