// The hidden page that records a meeting. What it shows is for whoever looks for a fault.
import { useEffect, useState, useSyncExternalStore } from 'react';
import { MeetRecorder, type RecorderState } from './meet-recorder.ts';
import { onRecorderRequest } from './recorder-requests.ts';

function live(level: number): string {
  return `live (${level.toFixed(2)})`;
}

function systemLine({ running, systemAudio, system }: RecorderState): string {
  if (!running) return 'closed';
  return systemAudio ? live(system) : 'unavailable';
}

export function MeetRecorderWindow() {
  const [recorder] = useState(() => new MeetRecorder());
  const state = useSyncExternalStore(recorder.changed.on, recorder.state);
  useEffect(() => {
    const unsubscribe = onRecorderRequest(recorder.take);
    return () => {
      unsubscribe();
      recorder.release();
    };
  }, [recorder]);

  const { running, error, mic } = state;
  const doing = running ? 'recording' : 'idle';
  return (
    <main>
      <h1>Meet recorder</h1>
      <p>state: {error ? `error — ${error}` : doing}</p>
      <p>microphone: {running ? live(mic) : 'closed'}</p>
      <p>system audio: {systemLine(state)}</p>
      <p>
        This window has no purpose other than holding the two recorders open. Closing it stops the recording.
      </p>
    </main>
  );
}
