/** An incoming deep link. */
export interface OpenedLink {
  error?: unknown;
  params?: Readonly<Record<string, unknown>>;
}

interface LinkContent {
  id: string;
  title: string;
  description: string;
  imageUrl: string;
}

/** Short links that open the app if it is installed, and a web page otherwise. */
export interface DeepLinks {
  subscribe(listener: (link: OpenedLink) => void): () => void;
  /** The parameters set the target: "$deeplink_path" in the app, "$desktop_url" in a browser. */
  createShortUrl(content: LinkContent, parameters: Readonly<Record<string, string>>): Promise<string>;
}
