import { Component, type ErrorInfo, type ReactNode } from 'react';

type ErrorBoundaryProps = {
  /** `reset` draws the children again. */
  on_error?: (error: Error, info: ErrorInfo, reset: () => void) => void;
  fallback?: ReactNode;
  children?: ReactNode;
};

/** Draws the fallback, or nothing, in place of children that cannot be drawn or loaded. */
export class ErrorBoundary extends Component<ErrorBoundaryProps, { has_error: boolean }> {
  override state = { has_error: false };

  static getDerivedStateFromError() {
    return { has_error: true };
  }

  override componentDidCatch(error: Error, info: ErrorInfo) {
    console.error('[Lazy Module Failure] -', error, info);
    this.props.on_error?.(error, info, () => this.setState({ has_error: false }));
  }

  override render() {
    return this.state.has_error ? this.props.fallback : this.props.children;
  }
}
