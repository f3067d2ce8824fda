export interface AlertButton {
  text: string;
  onPress?: () => void;
  /** The button that the back button and a press outside stand for. */
  style?: 'default' | 'cancel' | 'destructive';
}

export interface Alerts {
  /** Shows a question over the whole app. Without buttons there is one that says "OK". */
  show(title: string, text?: string, buttons?: AlertButton[]): void;
}
