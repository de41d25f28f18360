import { describe, expect, it } from 'vitest';
import { useLocalApi } from '../../../../test/support/local-api/use-local-api.ts';
import { BASE_MODEL } from '../../../shared/transcription/local-models.ts';
import { getSettings, setSettings } from '../../core/store/settings.ts';
import { noteLaunchAndFirstRun } from './first-run.ts';

describe('without a speech provider', () => {
  useLocalApi({ speech: false });

  it('keeps dictation on this computer at the first run, and never overrules the user later', async () => {
    await noteLaunchAndFirstRun();
    expect(getSettings()).toMatchObject({ transcription: 'local', localModel: BASE_MODEL });
    setSettings({ transcription: 'auto' });
    await noteLaunchAndFirstRun();
    expect(getSettings().transcription).toBe('auto');
  });
});

describe('with one', () => {
  useLocalApi();

  it('leaves the defaults alone', async () => {
    await noteLaunchAndFirstRun();
    expect(getSettings().transcription).toBe('auto');
  });
});
