type WarningHandler = (message: string, error: unknown) => void;

let handler: WarningHandler = (message, error) => console.warn(message, error);

/** Logs a warning from the renderer or the platform, which lie below the logger and cannot import it. */
export const reportWarning: WarningHandler = (message, error) => handler(message, error);

export function setWarningHandler(next: WarningHandler): void {
  handler = next;
}
