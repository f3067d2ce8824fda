import { type ComponentType, createElement, lazy, Suspense } from 'react';
import { page } from '#/platform/page';

type Load = () => Promise<{ default: ComponentType }>;

/** Pages for looking at parts of the app by themselves, at "/debug/<name>". No release holds them. */
const PAGES = new Map<string, Load>(
  process.env.EXPO_PUBLIC_DEBUG_PAGES
    ? [
        ['gallery', () => import('#/dev/gallery/Gallery')],
        ['panel-kit', () => import('#/dev/gallery/PanelKitGallery')],
        ['rich-text', () => import('#/dev/gallery/RichTextGallery')],
        ['mobile', () => import('#/dev/gallery/MobileGallery')],
        ['map', () => import('#/dev/gallery/MapGallery')],
        ['rating', () => import('#/dev/gallery/RatingPage')],
        ['anchors', () => import('#/dev/gallery/AnchorSelectionOverlay')],
        ['layer', () => import('#/dev/layer/LayerPage')],
      ]
    : [],
);

/** The page that the browser's address names, if it names one. */
export function debugPage(): ComponentType | undefined {
  const name = /^\/debug\/([^/]+)/.exec(page.path)?.[1];
  const load = name && PAGES.get(name);
  if (!load) return undefined;
  const Loaded = lazy(load);
  return () => createElement(Suspense, null, createElement(Loaded));
}
