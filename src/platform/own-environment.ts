// Variables that Dorvane sets for the programs that work for it. Those that it opens for the person go without them, so
// that a terminal finds what it always finds.

const own = new Set<string>();

/** What the system or the person has set stays. */
export function setOwnVariable(name: string, value: string, env = process.env): void {
  if (env[name] !== undefined) return;
  env[name] = value;
  own.add(name);
}

export function personsEnvironment(): NodeJS.ProcessEnv {
  return Object.fromEntries(Object.entries(process.env).filter(([name]) => !own.has(name)));
}

let opening = 0;
let kept: [name: string, value: string | undefined][] = [];

/** For what the system starts by itself, and with our own environment. */
export async function openForPerson<T>(open: () => Promise<T>): Promise<T> {
  if (opening++ === 0) {
    kept = [...own].map((name) => [name, process.env[name]]);
    for (const name of own) delete process.env[name];
  }
  try {
    return await open();
  } finally {
    if (--opening === 0) for (const [name, value] of kept) if (value !== undefined) process.env[name] = value;
  }
}
