// What dictation and the spoken replies need to work without a connection, and how far it has come.
import type { Settings } from '../../../../shared/settings/settings.ts';
import { findLocalModel } from '../../../../shared/transcription/local-models.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';

const DOWNLOAD_POLL_MS = 2000;

export function useOfflineParts({ localModel, transcription, agentVoice }: Settings) {
  const status = useBridgeData(() => dorvane.local.status(), { everyMs: DOWNLOAD_POLL_MS }).data;
  const voice = useBridgeData(() => dorvane.agent.voiceStatus(), { everyMs: DOWNLOAD_POLL_MS }).data;
  const { download } = useWhatWorks();
  const model = findLocalModel(localModel);
  const hasModel = status?.downloaded.includes(model.id) === true;
  const hasVoice = voice?.state === 'ready';
  const isReady = hasModel && hasVoice;
  const isKnown = status !== undefined && voice !== undefined;
  return {
    isKnown,
    model,
    progress: status?.progress,
    voice,
    hasModel,
    hasVoice,
    isReady,
    // Nobody lacks what they have turned off.
    lacksModel: isKnown && !hasModel && transcription !== 'cloud',
    lacksVoice: isKnown && !hasVoice && agentVoice,
    isArriving: !isReady && (download?.state === 'downloading' || download?.state === 'paused'),
    /** Why the last download did not go through. */
    why: isReady ? undefined : download?.why,
  };
}
