// What a quit has to stop. It is noted here, so that a quit loads nothing of a library that was not used.

let stop: (() => Promise<void>) | undefined;

export function stopAtQuit(work: () => Promise<void>): void {
  stop = work;
}

export async function stopSound(): Promise<void> {
  await stop?.();
}
