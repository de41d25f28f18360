// A tool server's logo, its brand's mark, or its initials.
import { useState } from 'react';
import { splitWords } from '../../../shared/text/strings.ts';
import { ServiceMark, serviceMarkInfo } from '../../kit/brand/service-mark.tsx';
import styles from './mcp.module.css';

interface Branded {
  logo: string | null;
  mark: string | null;
  name: string;
}

function initials(name: string): string {
  const words = splitWords(name.replace(/[^a-z\d]+/gi, ' '));
  const letters = words.map((word) => word.charAt(0)).slice(0, 2);
  return letters.join('').toUpperCase() || 'M';
}

export function ConnectorLogo({ connector, size = 40 }: { connector: Branded; size?: number }) {
  const { logo, mark, name } = connector;
  const [failed, setFailed] = useState<string | null>(null);
  return (
    <span className={styles.logo} style={{ inlineSize: size, blockSize: size }} aria-hidden>
      {logo && logo !== failed ? (
        <img src={logo} alt="" onError={() => setFailed(logo)} />
      ) : mark && serviceMarkInfo(mark) ? (
        <ServiceMark id={mark} size={size / 2} />
      ) : (
        initials(name)
      )}
    </span>
  );
}
