// What the user types over a stored value, until another value is stored.
import { useState } from 'react';

export function useDraft<Value>(stored: Value) {
  const [draft, setDraft] = useState(stored);
  const [known, setKnown] = useState(stored);
  if (known !== stored) {
    setKnown(stored);
    setDraft(stored);
  }
  return [draft, setDraft] as const;
}
