import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { provedByFile } from './saved-file.ts';

const host = useFakeHost();

it.each([
  ['make certificates for the team', '~/Documents/certificates.pdf', true],
  ['make certificates for the team', '/mnt/school/certificates.pdf', true],
  ['make certificates for the team', '/tmp/certificates.html', false],
  ['make certificates for the team', '~/AppData/Local/Temp/certificates.html', false],
  ['cut the coughing out of birds.mp4', '/tmp/edit/birds.mp4', false],
  ['frame this\n- /tmp/pasted/photo.png', '/tmp/framed.png', false],
  ['put my notes into /tmp/notes.txt', '/tmp/notes.txt', true],
  ['put my notes into \\temp\\notes.txt', '/Temp/notes.txt', true],
  ['put the certificates into my temp folder', '/tmp/certificates.pdf', true],
])('"%s": %s is what the user gets: %s', (asked, path, proves) => {
  const place = path.replace(/^~/, host().app.paths.home);
  expect(provedByFile({ asked }, place) === 'file').toBe(proves);
});
