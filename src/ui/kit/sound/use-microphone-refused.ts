// Whether the browser refuses this page the microphone. In Dorvane's own windows it never does.
import { useEffect, useState } from 'react';

export function useMicrophoneRefused(): boolean {
  const [isRefused, setRefused] = useState(false);
  useEffect(() => {
    const leaving = new AbortController();
    // Some browsers do not tell: there the attempt shows it.
    const asked = navigator.permissions.query({ name: 'microphone' });
    void asked.then(
      (permission) => {
        const read = () => setRefused(permission.state === 'denied');
        if (leaving.signal.aborted) return;
        read();
        permission.addEventListener('change', read, leaving);
      },
      () => undefined,
    );
    return () => leaving.abort();
  }, []);
  return isRefused;
}
