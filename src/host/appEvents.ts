import type { CheckpointResult } from '#/runtime';

/** The DOM event that carries the app's events into the page. */
export const PlenoroToNimbrelEvent = 'PlenoroToNimbrelEvent';

/** Events that the app sends to the space viewer page. The page emits them as inputs of its layer. */
export const WebViewAppEvents = {
  LEGACY_ENABLE_UI: 'APP_EVENT_ENABLE_UI',
  SAVE_CHECKPOINT: 'APP_EVENT_SAVE_CHECKPOINT',
  LOAD_MAP: 'APP_EVENT_LOAD_MAP',
  /** The app has opened (true) or closed its information panel, which covers the lower part of the page. */
  INFO_PANEL: 'APP_EVENT_INFO_PANEL',
  PERMISSIONS_STATUS: 'PERMISSIONS_STATUS',
} as const;

/** Inputs that a layer emits for the app that hosts it. */
export const HostAppEvents = {
  LOGGING: 'APP_EVENT_LOGGER',
  REQUEST_PERMISSIONS: 'REQUEST_PERMISSIONS',
  SAVE_CHECKPOINT_RESPONSE: 'SAVE_CHECKPOINT_RESPONSE',
} as const;

declare module '#/runtime' {
  interface InputPayloads {
    APP_EVENT_ENABLE_UI: boolean | undefined;
    APP_EVENT_INFO_PANEL: boolean;
    APP_EVENT_LOAD_MAP: { spaceID: string };
    /** `level` runs from 0 (debug) to 3 (error). */
    APP_EVENT_LOGGER: { level: number; channel: string; msg: string };
    REQUEST_PERMISSIONS: { permission: string; title: string; reason: string };
    SAVE_CHECKPOINT_RESPONSE: CheckpointResult;
  }
}
