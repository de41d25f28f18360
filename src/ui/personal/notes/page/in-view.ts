// Tells that a reminder is in view on the page, where no notice has to say the same.
import { dorvane } from '../../../kit/bridge.ts';

/** A ref for what shows the reminder. It counts while the user has the window in front. */
export const tellInView = (id: string) => (shown: HTMLElement | null) => {
  if (!shown) return undefined;
  const listening = new AbortController();
  let isInView = false;
  const tell = () => {
    if (isInView && document.hasFocus()) void dorvane.reminders.inView(id).catch(() => {});
  };
  const observer = new IntersectionObserver(([entry]) => {
    isInView = entry?.isIntersecting === true;
    tell();
  });
  observer.observe(shown);
  window.addEventListener('focus', tell, listening);
  return () => {
    observer.disconnect();
    listening.abort();
  };
};
