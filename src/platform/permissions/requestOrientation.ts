/** An iPhone asks the user for its orientation, and only in response to a press. */
export async function requestOrientation(): Promise<void> {
  const events = globalThis.DeviceOrientationEvent as
    | { requestPermission?: () => Promise<string> }
    | undefined;
  await events?.requestPermission?.().catch(() => {});
}
