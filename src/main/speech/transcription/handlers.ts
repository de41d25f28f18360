// Bridge handlers of the offline recogniser.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { findLocalModel } from '../../../shared/transcription/local-models.ts';
import { handle } from '../../core/bridge/handle.ts';
import { startOfflineProvisioning } from './offline/provision/provisioner.ts';
import { provisionStatus } from './offline/provision/status.ts';
import { localStatus, warmLocal } from './offline/service.ts';

export function registerTranscriptionHandlers(): void {
  handle('local:status', localStatus);
  handle('local:download', (modelId) => {
    const model = findLocalModel(modelId).id;
    try {
      warmLocal(model);
      return { ok: true, model };
    } catch (error) {
      return { ok: false, model, error: errorMessage(error) };
    }
  });

  handle('local:provision-status', provisionStatus);
  handle('local:provision-start', () => {
    void startOfflineProvisioning('onboarding');
    return provisionStatus();
  });
}
