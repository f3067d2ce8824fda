export const PINK_GRADIENT_COLORS = ['#ff78a6', '#8b5ef4'] as const;
export const GREEN_GRADIENT_COLORS = ['#4fcea1', '#52d6ce'] as const;
