import type { AllowedHosts } from '../http/AllowedHosts';
import { isRecord, type Json, readJson, stringOf } from '../http/body';
import { HttpError } from '../http/HttpError';
import { type HttpResponse, json } from '../http/HttpResponse';
import type { Routes } from '../http/Router';
import type { AccountRow } from '../store/rows';
import type { Store } from '../store/Store';
import { type Accounts, IdentityError, requireAttributes } from './Accounts';
import type { RemoveAccount } from './removeAccount';
import { attributesOf, type TokenSet, type Tokens } from './Tokens';

const PREFIX = 'AWSCognitoIdentityProviderService.';
/** Anybody may sign up, and the attributes are stored. */
const MAX_REQUEST_BYTES = 16 * 1024;

/**
 * The Amazon Cognito user pool operations that the app uses, in Cognito's wire format: one endpoint, the
 * operation in a header, and errors as status 400 with their code in `__type`.
 */
export function cognitoRoutes(
  store: Store,
  accounts: Accounts,
  tokens: Tokens,
  removeAccount: RemoveAccount,
  hosts: AllowedHosts,
): Routes {
  const operations: Record<string, (input: Json) => object | Promise<object>> = {
    async SignUp(input) {
      const account = await accounts.signUp({
        username: stringOf(input.Username),
        password: stringOf(input.Password),
        attributes: readAttributes(input.UserAttributes),
      });
      return { UserConfirmed: false, UserSub: account.id, CodeDeliveryDetails: delivery(account) };
    },

    ConfirmSignUp(input) {
      accounts.confirm(stringOf(input.Username), stringOf(input.ConfirmationCode));
      return {};
    },

    ResendConfirmationCode: (input) => ({
      CodeDeliveryDetails: delivery(accounts.resend(stringOf(input.Username))),
    }),

    async InitiateAuth(input) {
      const parameters = isRecord(input.AuthParameters) ? input.AuthParameters : {};
      const client = stringOf(input.ClientId);
      const username = stringOf(parameters.USERNAME);
      switch (input.AuthFlow) {
        case 'CUSTOM_AUTH': {
          const { account, attempt } = accounts.startSignIn(username);
          return challenge(account, attempt);
        }
        case 'USER_PASSWORD_AUTH': {
          const account = await accounts.checkPassword(username, stringOf(parameters.PASSWORD));
          return signedIn(await tokens.startSession(account, client));
        }
        case 'REFRESH_TOKEN_AUTH':
        case 'REFRESH_TOKEN': {
          const fresh = await tokens.refresh(stringOf(parameters.REFRESH_TOKEN), client);
          if (!fresh) throw new IdentityError('NotAuthorizedException', 'Refresh Token has been revoked');
          const { RefreshToken: _, ...result } = signedIn(fresh).AuthenticationResult;
          return { AuthenticationResult: result, ChallengeParameters: {} };
        }
        default:
          throw new IdentityError(
            'InvalidParameterException',
            `${stringOf(input.AuthFlow)} flow not enabled for this client`,
          );
      }
    },

    async RespondToAuthChallenge(input) {
      if (input.ChallengeName !== 'CUSTOM_CHALLENGE') {
        throw new IdentityError('InvalidParameterException', 'There is no such challenge.');
      }
      const responses = isRecord(input.ChallengeResponses) ? input.ChallengeResponses : {};
      const attempt = stringOf(input.Session);
      const account = accounts.verifySignInCode(attempt, stringOf(responses.ANSWER));
      if (account) return signedIn(await tokens.startSession(account, stringOf(input.ClientId)));
      // A wrong code repeats the challenge.
      return challenge(accounts.find(stringOf(responses.USERNAME)), attempt);
    },

    async GetUser(input) {
      const account = await callerOf(input);
      const attributes = Object.entries({ sub: account.id, ...attributesOf(account) });
      return {
        Username: account.username,
        UserAttributes: attributes.map(([Name, Value]) => ({ Name, Value })),
      };
    },

    async UpdateUserAttributes(input) {
      const account = await callerOf(input);
      const changes = readAttributes(input.UserAttributes);
      requireAttributes(changes);
      store.update('accounts', account.id, { attributes: { ...JSON.parse(account.attributes), ...changes } });
      return { CodeDeliveryDetailsList: [] };
    },

    async GlobalSignOut(input) {
      tokens.revokeAll((await callerOf(input)).id);
      return {};
    },

    RevokeToken(input) {
      tokens.revoke(stringOf(input.Token));
      return {};
    },

    async DeleteUser(input) {
      removeAccount((await callerOf(input)).id);
      return {};
    },
  };

  async function callerOf(input: Json): Promise<AccountRow> {
    const caller = await tokens.check(stringOf(input.AccessToken));
    const account = caller && accounts.get(caller.accountID);
    if (!account) throw new IdentityError('NotAuthorizedException', 'Access Token has been revoked');
    return account;
  }

  return {
    'POST /identity': async ({ request }) => {
      if (!hosts.allowsOrigin(request)) throw new HttpError(403, 'Other web pages may not sign in.');
      const target = String(request.headers['x-amz-target'] ?? '');
      const name = target.startsWith(PREFIX) ? target.slice(PREFIX.length) : '';
      try {
        if (!Object.hasOwn(operations, name)) {
          throw new IdentityError('UnknownOperationException', 'There is no such operation.');
        }
        return amazonJson(await operations[name]?.(await readJson(request, MAX_REQUEST_BYTES)));
      } catch (error) {
        if (!(error instanceof IdentityError)) throw error;
        return amazonJson({ __type: error.code, message: error.message }, 400, {
          'x-amzn-errortype': `${error.code}:`,
        });
      }
    },
  };
}

function amazonJson(value: unknown, status = 200, headers = {}): HttpResponse {
  return {
    ...json(value, status),
    headers: { 'Content-Type': 'application/x-amz-json-1.1', 'Cache-Control': 'no-store', ...headers },
  };
}

function readAttributes(list: unknown): Record<string, string> {
  const attributes: Record<string, string> = {};
  for (const entry of Array.isArray(list) ? list : []) {
    if (isRecord(entry) && entry.Name && entry.Value)
      attributes[stringOf(entry.Name)] = stringOf(entry.Value);
  }
  return attributes;
}

function delivery({ email, phoneNumber }: AccountRow) {
  return email
    ? { AttributeName: 'email', DeliveryMedium: 'EMAIL', Destination: masked(email) }
    : { AttributeName: 'phone_number', DeliveryMedium: 'SMS', Destination: masked(phoneNumber ?? '') };
}

const masked = (address: string): string =>
  address.includes('@') ? address.replace(/^(.).*@(.).*$/, '$1***@$2***') : `+*******${address.slice(-4)}`;

const challenge = (account: AccountRow | undefined, attempt: string) => ({
  ChallengeName: 'CUSTOM_CHALLENGE',
  ChallengeParameters: account
    ? { USERNAME: account.username, destination: delivery(account).Destination }
    : {},
  Session: attempt,
});

const signedIn = ({ idToken, accessToken, refreshToken, expiresIn }: TokenSet) => ({
  AuthenticationResult: {
    AccessToken: accessToken,
    ExpiresIn: expiresIn,
    IdToken: idToken,
    RefreshToken: refreshToken,
    TokenType: 'Bearer',
  },
  ChallengeParameters: {},
});
