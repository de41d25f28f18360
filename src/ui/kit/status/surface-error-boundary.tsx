// Keeps a failure while drawing one surface from taking the whole window with it.
import { RotateCw, TriangleAlert } from 'lucide-react';
import { Component, type ErrorInfo, type ReactNode } from 'react';
import { Button } from '../controls/button.tsx';
import { useTranslate } from '../language/language-provider.tsx';
import { Page } from '../layout/page.tsx';
import { EmptyState } from './states.tsx';

interface SurfaceErrorBoundaryProps {
  /** The surface's name in the log. */
  surface: string;
  fallback?: ReactNode;
  children: ReactNode;
}

/** There is no reset: the fallback stays until the boundary is created again. */
export class SurfaceErrorBoundary extends Component<SurfaceErrorBoundaryProps, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidCatch(error: unknown, info: ErrorInfo): void {
    console.error(
      `[meet] the ${this.props.surface} failed to render and was dropped so the rest of the bar survives:`,
      error,
      info.componentStack,
    );
  }

  override render(): ReactNode {
    return this.state.failed ? this.props.fallback : this.props.children;
  }
}

export function PageLoadFallback() {
  const t = useTranslate();
  return (
    <Page width="narrow" style={{ marginBlock: 'auto' }}>
      <EmptyState
        bare
        icon={TriangleAlert}
        tone="warning"
        title={t("This page didn't load")}
        description={t(
          "Something in here couldn't be read. Your meetings and transcripts are safe — this is only the page that shows them.",
        )}
        action={
          <Button variant="primary" icon={RotateCw} onClick={() => location.reload()}>
            {t('Reload')}
          </Button>
        }
      />
    </Page>
  );
}
