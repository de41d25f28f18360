// Bridge handlers of the persona, the writing voice and the import of memory.
import { agentFront } from '../../agent/runs/slots.ts';
import { handle } from '../../core/bridge/handle.ts';
import { importMemory } from './assistants/import-memory.ts';
import { personaStatus, resetPersona, setPersonaTrait } from './persona/persona.ts';
import { registerReviewHandlers } from './review/handlers.ts';
import { answerQuestion, forgetWritingVoice, writingVoiceStatus } from './voice/writing-voice.ts';

export function registerStyleHandlers(): void {
  registerReviewHandlers();
  handle('memory:import', () => {
    agentFront.current?.showCard();
    return importMemory();
  });
  handle('persona:status', personaStatus);
  handle('persona:set', (trait: unknown, value: unknown) => setPersonaTrait(trait, value));
  handle('persona:reset', resetPersona);
  handle('voice-style:status', writingVoiceStatus);
  handle('voice-style:answer', (question: unknown, answer: unknown) => answerQuestion(question, answer));
  handle('voice-style:forget', forgetWritingVoice);
}
