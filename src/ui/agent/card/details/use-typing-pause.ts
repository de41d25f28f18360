// The card takes the keyboard as soon as it has a question, also from somebody in the middle of a sentence.
import { useEffect, useState } from 'react';

/** Longer than the pauses within a sentence. */
const PAUSE_MS = 1000;

/** Whether nobody has typed for a moment since the question came, so that a letter from now on answers it. */
export function useTypingPause(questionId: string): boolean {
  const [answerable, setAnswerable] = useState<string>();
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const wait = () => {
      clearTimeout(timer);
      timer = setTimeout(() => {
        window.removeEventListener('keydown', wait);
        setAnswerable(questionId);
      }, PAUSE_MS);
    };
    window.addEventListener('keydown', wait);
    wait();
    return () => {
      clearTimeout(timer);
      window.removeEventListener('keydown', wait);
    };
  }, [questionId]);
  return answerable === questionId;
}
