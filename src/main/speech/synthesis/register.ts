// Text to speech: the agent's voice, and clips for whoever else speaks.
import { requireString } from '../../../shared/basics/records.ts';
import { engineFor } from '../../../shared/speech/voices.ts';
import { handle } from '../../core/bridge/handle.ts';
import { activities } from '../../core/lifecycle/activity.ts';
import { applySettingsChange, settingsEffects } from '../../core/store/settings-effects.ts';
import { toMainWindow } from '../../core/windows/main-window.ts';
import { readAloudVoices } from '../transcription/offline/provision/voices.ts';
import { stopKokoro, voiceStatus, warmVoice } from './models/kokoro-model.ts';
import { fetchOwnVoices, ownVoiceStatus, spareVoices } from './models/own-voices.ts';
import { piperFilesFor, piperReady, removeVoice, stopVoiceDownloads } from './models/piper-files.ts';
import { onVoiceProgress } from './models/voice-progress.ts';
import { previewVoice } from './speaking/clips.ts';
import { setSpeechRate, setSpeechVolume } from './speaking/player.ts';
import { isSpeaking, stopSpeaking } from './speaking/queue.ts';

export { sweepVoiceCaches } from './models/voice-cache.ts';
export { prewarmVoices } from './models/prewarm.ts';

export function registerSpeech(): void {
  handle('agent:warm-voice', fetchOwnVoices);
  handle('agent:voice-status', ownVoiceStatus);
  handle('agent:spare-voices', spareVoices);
  handle('agent:remove-voice', async (language) => {
    await removeVoice(requireString(language, 'a language'));
    return spareVoices();
  });
  handle('agent:preview-voice', (voice) => previewVoice(requireString(voice, 'a voice')));
  handle('agent:speech-detail', (detail) => {
    const { agentVoiceDetail } = applySettingsChange({
      agentVoiceDetail: detail === 'brief' ? 'brief' : 'full',
    });
    return agentVoiceDetail;
  });
  settingsEffects.fill('agentVoice', ({ agentVoice }) => {
    if (!agentVoice) stopSpeaking();
  });
  settingsEffects.fill('speechRate', ({ agentVoiceSpeed }) => setSpeechRate(agentVoiceSpeed));
  settingsEffects.fill('speechVolume', ({ agentVoiceVolume }) => setSpeechVolume(agentVoiceVolume));
  activities.fill('speech', isSpeaking);
  readAloudVoices.fill({ engineFor, piperReady, piperFilesFor, voiceStatus, warmVoice });
  onVoiceProgress((text) => toMainWindow('agent:voice-progress', text));
}

export async function shutdownVoice(): Promise<void> {
  stopSpeaking();
  await Promise.all([stopKokoro('the app is quitting'), stopVoiceDownloads()]);
}
