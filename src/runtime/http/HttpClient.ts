import { receive } from '#/loading/fetchFile';
import { HttpError } from '../errors/HttpError';
import { type InfoLogger, retryWithBackoff } from './promises';
import { Time } from './Time';

export interface HttpOptions {
  /** Request and response bodies are JSON. */
  json: boolean;
  /** Timeout per attempt, in addition to the upload of a large body. All durations are in milliseconds. */
  timeout: number;
  /** Limits only the time without data to `timeout`, since a large response may take longer. */
  isLarge: boolean;
  maxRetries: number;
  minBackoff: number;
  maxBackoff: number;
  backoffMultiplier: number;
  /** A POST may not be idempotent, so it is not retried unless this is set. */
  forceRetryHttpPost: boolean;
  /** Receives the headers of a successful response. */
  onHeaders?(headers: Headers): void;
}

type Scalar = string | number | boolean;
export type PathParameters = Record<string, string | number>;
export type Query = Record<string, Scalar | readonly Scalar[] | undefined>;
type HeaderRecord = Record<string, string>;
type Method = 'DELETE' | 'GET' | 'PATCH' | 'POST' | 'PUT';

interface RequestParts {
  parameters?: PathParameters;
  query?: Query;
  headers?: HeaderRecord;
  body?: unknown;
  options?: Partial<HttpOptions>;
}

const DEFAULTS: HttpOptions = {
  json: true,
  timeout: 30_000,
  isLarge: false,
  maxRetries: 3,
  minBackoff: 1500,
  maxBackoff: 60_000,
  backoffMultiplier: 1.5,
  forceRetryHttpPost: false,
};

const NO_CONTENT = 204;
/** In bytes per millisecond. A large scene must not time out while it is uploaded on a slow connection. */
const MIN_UPLOAD_SPEED = 32;

function fillPath(template: string, parameters: PathParameters): string {
  return template.replace(/:([a-z_]\w*)/gi, (_, name: string) => {
    const value = parameters[name];
    if (value === undefined) throw new Error(`No value for "${name}" of the path ${template}`);
    return encodeURIComponent(value);
  });
}

function queryString(query: Query): string {
  const pairs = Object.entries(query).flatMap(([name, value]) =>
    (Array.isArray(value) ? value : [value])
      .filter((item) => item !== undefined)
      .map((item) => `${encodeURIComponent(name)}=${encodeURIComponent(item)}`),
  );
  return pairs.length > 0 ? `?${pairs.join('&')}` : '';
}

/** HTTP client for one base URL. Retries service failures with backoff. */
export class HttpClient {
  private readonly options: HttpOptions;

  constructor(
    private readonly baseUrl: string,
    options: Partial<HttpOptions>,
    private readonly logger?: InfoLogger,
  ) {
    this.options = { ...DEFAULTS, ...options };
  }

  /** Builds a URL, substituting path parameters such as `:mapID` in "/maps/:mapID". */
  constructUrl(path: string, parameters: PathParameters = {}, query: Query = {}): string {
    return this.baseUrl + fillPath(path, parameters) + queryString(query);
  }

  getBaseHeadersForRequest(): HeaderRecord {
    return this.options.json ? { 'Content-Type': 'application/json' } : {};
  }

  del = this.withoutBody('DELETE');
  get = this.withoutBody('GET');
  patch = this.withBody('PATCH');
  post = this.withBody('POST');
  put = this.withBody('PUT');

  private withoutBody(method: Method) {
    return (
      path: string,
      parameters?: PathParameters,
      query?: Query,
      headers?: HeaderRecord,
      options?: Partial<HttpOptions>,
    ) => this.request(method, path, { parameters, query, headers, options });
  }

  private withBody(method: Method) {
    return (
      path: string,
      parameters?: PathParameters,
      body: unknown = {},
      headers?: HeaderRecord,
      options?: Partial<HttpOptions>,
    ) => this.request(method, path, { parameters, body, headers, options });
  }

  private async request(method: Method, path: string, request: RequestParts): Promise<unknown> {
    const options = { ...this.options, ...request.options };
    const url = this.constructUrl(path, request.parameters, request.query);
    const headers = new Headers(this.getBaseHeadersForRequest());
    for (const [name, value] of Object.entries(request.headers ?? {})) headers.set(name, value);
    // The client's setting determines body encoding; a request only chooses how the response is parsed.
    const { body: content } = request;
    const body = typeof content === 'string' && !this.options.json ? content : JSON.stringify(content);
    const timeout = options.timeout + (body?.length ?? 0) / MIN_UPLOAD_SPEED;

    const attempt = async () => {
      const controller = new AbortController();
      let timer: ReturnType<typeof setTimeout> | undefined;
      const restartTimer = () => {
        clearTimeout(timer);
        timer = setTimeout(() => controller.abort(), timeout);
      };
      restartTimer();
      try {
        const response = await fetch(url, { method, headers, body, signal: controller.signal });
        if (!response.ok) throw new HttpError(response, { reqUrl: url });
        options.onHeaders?.(response.headers);
        if (response.status === NO_CONTENT) return undefined;
        if (options.isLarge) await receive(response, restartTimer);
        return options.json ? await response.json() : await response.text();
      } finally {
        clearTimeout(timer);
      }
    };

    const shouldRetry = (error: unknown) => {
      if (method === 'POST' && !options.forceRetryHttpPost) return false;
      return !(error instanceof HttpError) || error.status >= 500 || error.status === 429;
    };

    return retryWithBackoff(
      Time.Milliseconds(options.minBackoff),
      Time.Milliseconds(options.maxBackoff),
      options.maxRetries,
      options.backoffMultiplier,
      attempt,
      shouldRetry,
      this.logger,
    );
  }
}
