import type { SafeArea } from './types';

// A browser lays its page out beside notches and bars, not under them.
export const safeArea: SafeArea = { inset: () => 0 };
