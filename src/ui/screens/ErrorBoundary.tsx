import { Component, type ErrorInfo, type ReactNode } from 'react';
import { ChannelLogger } from '#/runtime/logging/log';
import { GoBackContext, RetryScreen } from './RetryScreen';

const log = new ChannelLogger('ErrorBoundary');

interface Props {
  /** Identifies the failed screen in the crash report. */
  name: string;
  /** Leaves the failed screen. Absent where there is nothing to go back to. */
  onBack?: () => void;
  children: ReactNode;
}

/** Reports an error thrown while rendering its children, and shows the error screen in their place. */
export class ErrorBoundary extends Component<Props, { hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown, { componentStack }: ErrorInfo): void {
    log.error(`${this.props.name} failed to render`, error, componentStack);
  }

  override render() {
    const { onBack, children } = this.props;
    return (
      <GoBackContext value={onBack}>
        {this.state.hasFailed ? (
          <RetryScreen title="Something went wrong" onRetry={() => this.setState({ hasFailed: false })} />
        ) : (
          children
        )}
      </GoBackContext>
    );
  }
}
