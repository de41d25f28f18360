// npm run build [-- chromium|electron]: builds the pages and the named host, or both hosts.
import { buildProgram } from './build/build-program.ts';
import { HOSTS } from './build/configs.ts';

const asked = process.argv[2];
const hosts = HOSTS.filter((host) => asked === undefined || host === asked);
if (hosts.length === 0) {
  console.error(`There is no host "${asked}". Choose ${HOSTS.join(' or ')}.`);
  process.exit(2);
}

await buildProgram(hosts);
console.log(`Built the pages and ${hosts.join(' and ')} in ${(performance.now() / 1000).toFixed(1)} s.`);
