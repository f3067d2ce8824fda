import { type ComponentType, createElement, lazy, Suspense } from 'react';
import { Platform } from 'react-native';

type Page = () => Promise<{ default: ComponentType }>;

/** Pages for looking at parts of the app by themselves, at "/debug/<name>". No release holds them. */
const PAGES = new Map<string, Page>(
  process.env.EXPO_PUBLIC_DEBUG_PAGES ? [['gallery', () => import('#/ui/gallery/Gallery')]] : [],
);

/** The page that the browser's address names, if it names one. */
export function debugPage(): ComponentType | undefined {
  if (Platform.OS !== 'web') return undefined;
  const name = /^\/debug\/([^/]+)/.exec(location.pathname)?.[1];
  const page = name && PAGES.get(name);
  if (!page) return undefined;
  const Loaded = lazy(page);
  return () => createElement(Suspense, null, createElement(Loaded));
}
