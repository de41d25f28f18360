// While a secret is being typed no screenshot is taken. Injections may overlap.

let running = 0;

export function beginSecretInjection(): void {
  running++;
}

export function endSecretInjection(): void {
  running--;
}

export function shouldSendScreenshot(): boolean {
  return running === 0;
}
