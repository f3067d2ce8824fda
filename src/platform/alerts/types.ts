export interface AlertButton {
  text: string;
  onPress?: () => void;
  /** The button that the back button and a press outside stand for. */
  style?: 'default' | 'cancel' | 'destructive';
}

export interface Alerts {
  /** Shows a modal alert. Defaults to a single "OK" button. */
  show(title: string, text?: string, buttons?: AlertButton[]): void;
}
