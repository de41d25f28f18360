// Which forms were filled for the agent, so that a click which submits one is known to send it.
const filled = new WeakSet<EventTarget>();

export function noteFilled(field: Element): void {
  const form = ('form' in field && field.form) || field.closest('form');
  if (form instanceof HTMLFormElement) filled.add(form);
}

/** Does `act`, and says whether that submitted such a form. The browser submits none with an empty required field. */
export function submitsFilled(act: () => void): boolean {
  let submits = false;
  const note = ({ target }: Event) => {
    submits ||= target !== null && filled.has(target);
  };
  window.addEventListener('submit', note, true);
  act();
  window.removeEventListener('submit', note, true);
  return submits;
}
