import { Component, type ReactNode } from 'react';

interface Props {
  children: ReactNode;
  /** Told once; nothing is drawn from then on. */
  onError: (error: unknown) => void;
}

/** Around what is drawn away from its owner, whose screen is to hear of an error in it. */
export class HandBack extends Component<Props, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidCatch(error: unknown) {
    this.props.onError(error);
  }

  override render() {
    return this.state.failed ? null : this.props.children;
  }
}
