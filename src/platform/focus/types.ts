export interface FocusTrapOptions {
  /** Gets the focus back on release. */
  opener: unknown;
  /** Returns the handler of the Escape key, if there is one. */
  getDismiss(): (() => void) | undefined;
}

/** The keyboard focus. On a phone, the system manages it. */
export interface Focus {
  /** Returns the control that has the focus. */
  current(): unknown;
  /** Whether a text field has the focus. It keeps it while the whole window is blurred, which the field reports too. */
  isInField(): boolean;
  /** Moves the focus into a view and keeps the Tab key there. Returns a function that releases it. */
  trap(view: unknown, options: FocusTrapOptions): () => void;
}
