// While a secret is being typed no screenshot is taken and its control is masked. Injections may overlap.

let injectionDepth = 0;
const secretInjectionFields = new Set<string>();

export function beginSecretInjection(controls: readonly string[] = []): void {
  injectionDepth++;
  for (const control of controls) secretInjectionFields.add(control);
}

export function endSecretInjection(): void {
  injectionDepth = Math.max(0, injectionDepth - 1);
  if (injectionDepth === 0) secretInjectionFields.clear();
}

function isSecretInjectionActive(): boolean {
  return injectionDepth > 0;
}

export function shouldSendScreenshot(): boolean {
  return !isSecretInjectionActive();
}

export function controlsBeingFilled(): string[] {
  return [...secretInjectionFields];
}
