import type { SafeArea } from './types';

// Browsers lay pages out inside the safe area.
export const safeArea: SafeArea = { inset: () => 0 };
