// Shows why a recording did not become text, with the provider's own trouble where that is the reason.
import { RUN_FAILURES } from '../../../shared/agent/tasks/run-failures.ts';
import { shownBy } from './shown-sentences.ts';
import SPEECH_FAILURES from './speech-failures.ar.ts';

export const showSpeechFailure = shownBy({ ...SPEECH_FAILURES, ...RUN_FAILURES });
