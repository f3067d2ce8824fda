declare module 'amazon-cognito-identity-js/lib/Client' {
  export default class Client {
    constructor(region: string, endpoint?: string);
    request(
      operation: string,
      input: object,
      done: (error: (Error & { code?: string }) | null, response?: unknown) => void,
    ): void;
  }
}
