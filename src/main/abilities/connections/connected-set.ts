// Which services are connected right now, in memory only. The status read fills it, and every call keeps it current.
import { Emitter, type Unsubscribe } from '../../../shared/basics/emitter.ts';

const connected = new Map<string, boolean>();
const newlyConnected = new Emitter<[name: string]>();

export function setConnected(name: string, isOn: boolean): void {
  const wasOn = isConnected(name);
  connected.set(name, isOn);
  if (isOn && !wasOn) newlyConnected.emit(name);
}

export function isConnected(name: string): boolean {
  return connected.get(name) === true;
}

export function onServiceConnected(name: string, listener: () => void): Unsubscribe {
  return newlyConnected.on((connectedName) => {
    if (connectedName === name) listener();
  });
}

export function clearConnected(): void {
  connected.clear();
}

/** In the order in which they were first heard of. */
export function connectedNames(): string[] {
  return [...connected].filter(([, isOn]) => isOn).map(([name]) => name);
}
