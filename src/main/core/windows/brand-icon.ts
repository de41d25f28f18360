// The program's icon, as a file that a window or the tray can load.
import fs from 'node:fs';
import path from 'node:path';
import { platform } from '../../../platform/current.ts';
import { isWindows } from '../machine/os.ts';
import { dataPath } from '../store/data-folder.ts';

/** The mark at 64 × 64, as a PNG. Without an icon there is no tray, and so no way to quit a damaged install. */
const BUILT_IN_MARK = [
  'iVBORw0KGgoAAAANSUhEUgAAAEAAAABACAMAAACdt4HsAAAAHlBMVEX///8cHyIdICOeoJ48P0A+QELr7efAw75dYGC/wr3jv08H',
  'AAAAAXRSTlMAQObYZgAAAVJJREFUWMPll9uOhCAMQIVCwf//4R1FCsjV1mR2s30y0XMopePYbUuhlF4KpbZGLMIkufPP8COkfGF4',
  'mH5t4PHJwOWjgc9fBqlAwp+GrwuYPRBDCRP4pPBPBQBGIrCI6AQC4z4C9GxB4AWCwKNhCq710XJrAFhu4Kmg5rsC69f4jsAcR10p',
  'fOBBzwWNlTp8ITAA4LNHcYHPBZaWvfgihXAXd90XYDzimEDW8ZF3ui8AouJV3i94a8BaYBJFV7SH2ICNepOA8sbw8J5XrGrghgAS',
  'GxbPENc81pvgTFyTwZtUNBjwWRGN99lGIgYTvmykVK3UDXbM163sqHiprI0G7AsM0M9oX+DH74MFfiyIm3CaKbgOYMRPBGczOMMX',
  'HO21D/n5S9VO7v/Rv/dfJhB/5okF3//Ule1BvTJwiEce+dDFLYN6b/B8YfR9rNiasTb/l9P/D0VBJSV9RK+kAAAAAElFTkSuQmCC',
].join('');

function assetPath(name: string): string {
  return path.join(platform().app.paths.root, 'resources', 'icons', name);
}

export function brandIcon(): string {
  const candidates = [...(isWindows() ? ['icon.ico'] : []), 'mark.png'].map(assetPath);
  const shipped = candidates.find((file) => fs.statSync(file, { throwIfNoEntry: false })?.size);
  if (shipped) return shipped;
  const builtIn = dataPath('mark.png');
  fs.writeFileSync(builtIn, BUILT_IN_MARK, 'base64');
  return builtIn;
}
