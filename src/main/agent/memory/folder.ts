// Where the memory lies.
import { dataPath } from '../../core/store/data-folder.ts';

export function memoryDir(): string {
  return dataPath('memory');
}
