/** What a link of the service brought to the app. */
export interface OpenedLink {
  error?: unknown;
  params?: Readonly<Record<string, unknown>>;
}

export interface LinkContent {
  id: string;
  title: string;
  description: string;
  imageUrl: string;
}

/** Short links that lead into the app where it is installed, and to a page elsewhere. */
export interface DeepLinks {
  subscribe(listener: (link: OpenedLink) => void): () => void;
  /** The parameters say where the link leads: "$deeplink_path" in the app, "$desktop_url" in a browser. */
  createShortUrl(content: LinkContent, parameters: Readonly<Record<string, string>>): Promise<string>;
}
