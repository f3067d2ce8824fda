import { settings } from '#/core/config/settings';
import { HttpClient, type PathParameters } from '#/runtime/http/HttpClient';

export const TarsenServiceRoutes = {
  MAP_FRAMES: '/maps/:mapID/frames',
  MAP_LANDMARKS: '/maps/:mapID/landmarks',
  MAP_LIFECYCLE: '/maps/:mapID/lifecycle',
  MAP_POINTS: '/maps/:mapID/points.off',
  SESSION_MAPS: '/session/:sessionID/maps',
  SKYBOX: '/maps/:mapID/skybox',
  ATTACHMENT: '/attachment/map/:mapID/:name',
} as const;

/** Resolves to the value of the `Authorization` header. */
type TokenProvider = () => Promise<string>;

/** The HTTP client of the Tarsen map service. */
export class HTTPTarsenService {
  private readonly http: HttpClient;

  constructor(
    baseUrl: string,
    private readonly getToken: TokenProvider = async () => '',
  ) {
    this.http = new HttpClient(baseUrl, { json: true });
  }

  /** A build is made for one deployment, so every stack has the same map service. */
  static async createForStack(_stack: string, getToken?: TokenProvider): Promise<HTTPTarsenService> {
    return new HTTPTarsenService(settings.mapServiceUrl, getToken);
  }

  getFrames(mapID: string): Promise<unknown> {
    return this.get('MAP_FRAMES', { mapID });
  }

  getLandmarksPLYURL(mapID: string): Promise<unknown> {
    return this.get('MAP_LANDMARKS', { mapID });
  }

  getAttachments(mapID: string): Promise<string[]> {
    return this.get('MAP_LIFECYCLE', { mapID });
  }

  getLandmarksOFF(mapID: string): Promise<unknown> {
    return this.get('MAP_POINTS', { mapID });
  }

  getSessionMaps(sessionID: string): Promise<unknown> {
    return this.get('SESSION_MAPS', { sessionID });
  }

  getSkyboxTexture(mapID: string): Promise<string> {
    return this.get('SKYBOX', { mapID });
  }

  getAttachment(mapID: string, name: string): Promise<string> {
    return this.get('ATTACHMENT', { mapID, name });
  }

  private async get<T>(route: keyof typeof TarsenServiceRoutes, parameters: PathParameters): Promise<T> {
    const headers = { Authorization: await this.getToken() };
    return (await this.http.get(TarsenServiceRoutes[route], parameters, {}, headers)) as T;
  }
}
