/*
 * Picks the handler for a method and path, and extracts the path parameters. Registration compiles
 * a path once, into an anchored pattern with a map of its methods, and lookup tries the patterns
 * in the order in which their paths were first added. If two patterns match and both have the
 * method, the earlier one wins, so specific paths must be added before general ones.
 */
import type { IncomingMessage } from 'node:http';
import { HttpError } from './HttpError';
import type { HttpResponse } from './HttpResponse';

export interface RouteContext {
  request: IncomingMessage;
  url: URL;
  /** Decoded path parameters. */
  params: Record<string, string>;
}

export type Handler = (context: RouteContext) => HttpResponse | Promise<HttpResponse>;

/** Maps "METHOD /path/:name" to a handler. A trailing "*name" matches the rest of the path. */
export type Routes = Record<string, Handler>;

interface Route {
  pattern: RegExp;
  names: string[];
  methods: Map<string, Handler>;
}

export class Router {
  private readonly routes = new Map<string, Route>();

  add(routes: Routes): void {
    for (const [key, handler] of Object.entries(routes)) {
      const [method = '', path = ''] = key.split(' ');
      let route = this.routes.get(path);
      if (!route) {
        const names = Array.from(path.matchAll(/[:*](\w+)/g), ([, name = '']) => name);
        const pattern = path.replace(/[.]/g, '\\.').replace(/:\w+/g, '([^/]+)').replace(/\*\w+/, '(.+)');
        route = { pattern: new RegExp(`^${pattern}$`), names, methods: new Map() };
        this.routes.set(path, route);
      }
      route.methods.set(method, handler);
    }
  }

  /** Returns the matching handler and path parameters, or undefined if no route has this path. */
  find(method: string, pathname: string): { handler: Handler; params: Record<string, string> } | undefined {
    const allowed = new Set<string>();
    for (const { pattern, names, methods } of this.routes.values()) {
      const match = pattern.exec(pathname);
      if (!match) continue;
      const handler = methods.get(method) ?? (method === 'HEAD' ? methods.get('GET') : undefined);
      if (handler) return { handler, params: readParams(names, match) };
      // The search goes on, because a later pattern may match the same path and have the method.
      // If none does, the 405 lists the methods of all matching patterns.
      for (const name of methods.keys()) allowed.add(name);
    }
    if (allowed.size === 0) return undefined;
    throw new HttpError(405, `${method} is not allowed here.`, { Allow: [...allowed].join(', ') });
  }
}

function readParams(names: string[], match: RegExpExecArray): Record<string, string> {
  const params: Record<string, string> = {};
  names.forEach((name, index) => {
    try {
      // Decoding after the match keeps an encoded slash inside its parameter: "a%2Fb" matches as
      // one segment and becomes "a/b".
      params[name] = decodeURIComponent(match[index + 1] ?? '');
    } catch {
      throw new HttpError(400, 'The URL is malformed.');
    }
  });
  return params;
}
