// The agent's own voice, as far as speaking a line of a video needs it.
import { Slot } from '../../../../shared/basics/slot.ts';

export interface AgentVoice {
  defaultVoice: string;
  /** The text with its numbers, signs and links in words; empty when nothing speakable remains. */
  spokenForm(text: string): string;
  /** A WAV file in Base64, and its length. Rejects when the voice cannot speak. */
  readerClip(text: string, voice: string, speed: number): Promise<{ wav: string; seconds: number }>;
}

export const agentVoice = new Slot<AgentVoice>('agentVoice');
