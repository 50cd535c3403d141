import { Component, type ErrorInfo, type ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

interface Props {
  children: ReactNode;
  /** What the area shows, such as the open profile's name: another value is worth another try. */
  resetKey?: unknown;
  /** Closes the area. */
  onRecover?: () => void;
  /** The area isn't on show, and so its error isn't either. */
  hidden?: boolean;
}

interface State {
  e: Error | null;
}

const RETRY_AFTER_MS = 60;
const RETRY_AGAIN_MS = 5000;
const MESSAGE_LENGTH = 160;

/** Keeps a screen that fails while it is drawn from taking the app along. */
export class EB extends Component<Props, State> {
  override state: State = { e: null };
  private lastRetry: number | null = null;
  private retry: ReturnType<typeof setTimeout> | undefined;

  static getDerivedStateFromError(thrown: unknown): State {
    return { e: thrown instanceof Error ? thrown : new Error(String(thrown)) };
  }

  override componentDidCatch(thrown: unknown, { componentStack }: ErrorInfo) {
    console.error('SCREEN CRASH:', thrown instanceof Error ? thrown.message : thrown, componentStack);
    const now = Date.now();
    if (this.lastRetry !== null && now - this.lastRetry <= RETRY_AGAIN_MS) return;
    this.lastRetry = now;
    clearTimeout(this.retry);
    this.retry = setTimeout(this.clear, RETRY_AFTER_MS);
  }

  override componentDidUpdate(before: Props) {
    if (this.state.e && !Object.is(before.resetKey, this.props.resetKey)) this.clear();
  }

  override componentWillUnmount() {
    clearTimeout(this.retry);
  }

  private clear = () => this.setState({ e: null });

  private goBack = () => {
    this.clear();
    this.props.onRecover?.();
  };

  override render() {
    const { e } = this.state;
    if (!e) return this.props.children;
    if (this.props.hidden) return null;
    return (
      <View style={styles.page}>
        <Text style={styles.title}>Something went wrong</Text>
        <Text style={styles.text}>{"This page couldn't be shown. Please go back and try again."}</Text>
        <Text style={styles.detail}>{e.message.slice(0, MESSAGE_LENGTH)}</Text>
        {this.props.onRecover && (
          <Pressable accessibilityRole="button" onPress={this.goBack} style={styles.button}>
            <Text style={styles.buttonText}>Go back</Text>
          </Pressable>
        )}
      </View>
    );
  }
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24, backgroundColor: '#000' },
  title: { color: '#ffffff', fontSize: 16, fontWeight: '700', textAlign: 'center', marginBottom: 8 },
  text: { color: '#999', fontSize: 13, textAlign: 'center', marginBottom: 20 },
  detail: { color: '#666', fontSize: 11, textAlign: 'center', marginBottom: 16 },
  button: { backgroundColor: '#333', borderRadius: 10, paddingHorizontal: 20, paddingVertical: 12 },
  buttonText: { color: '#ffffff', fontWeight: '600' },
});
