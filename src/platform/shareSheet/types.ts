export interface ShareContent {
  url?: string;
  title?: string;
  /** The subject, if the user picks a mail app. */
  subject?: string;
  message?: string;
}

export type ShareResult = 'shared' | 'cancelled';

/** The system's share sheet. */
export interface ShareSheet {
  /** Resolves when the sheet has closed. Android does not report a cancel. */
  open(content: ShareContent): Promise<ShareResult>;
}
