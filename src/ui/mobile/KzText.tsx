import { memo } from 'react';
import { KzText as PanelText, type KzTextProps as PanelTextProps } from '../panelKit/KzText';
import { TextStyles } from '../panelKit/TextStyles';

const VARIANTS = ['headline', 'subheader', 'title', 'caption', 'small', 'link'] as const;

type Variants = { [variant in (typeof VARIANTS)[number]]?: boolean };

/** Text in a named size. The first size prop that is set wins. */
export const KzText = memo(function KzText({
  headline,
  subheader,
  title,
  caption,
  small,
  link,
  style,
  ...other
}: PanelTextProps & Variants) {
  const requested: Variants = { headline, subheader, title, caption, small, link };
  const variant = VARIANTS.find((name) => requested[name]);
  return <PanelText {...other} style={[variant && TextStyles[variant], style]} />;
});
