import { isRecord, type Json, readJson, textOf } from '../http/body';
import { json, type Reply } from '../http/Reply';
import type { Routes } from '../http/Router';
import type { AccountRow } from '../store/rows';
import type { Store } from '../store/Store';
import { type Accounts, IdentityFailure, requireAttributes } from './Accounts';
import type { RemoveAccount } from './removeAccount';
import { attributesOf, type TokenSet, type Tokens } from './Tokens';

const PREFIX = 'AWSCognitoIdentityProviderService.';

/**
 * The calls of an Amazon Cognito user pool that the app makes, in that service's wire form: one address, the
 * operation in a header, failures as status 400 with their kind in `__type`.
 */
export function cognitoRoutes(
  store: Store,
  accounts: Accounts,
  tokens: Tokens,
  removeAccount: RemoveAccount,
): Routes {
  const operations: Record<string, (input: Json) => object | Promise<object>> = {
    async SignUp(input) {
      const account = await accounts.signUp({
        username: textOf(input.Username),
        password: textOf(input.Password),
        attributes: readAttributes(input.UserAttributes),
      });
      return { UserConfirmed: false, UserSub: account.id, CodeDeliveryDetails: delivery(account) };
    },

    ConfirmSignUp(input) {
      accounts.confirm(textOf(input.Username), textOf(input.ConfirmationCode));
      return {};
    },

    ResendConfirmationCode: (input) => ({
      CodeDeliveryDetails: delivery(accounts.resend(textOf(input.Username))),
    }),

    async InitiateAuth(input) {
      const parameters = isRecord(input.AuthParameters) ? input.AuthParameters : {};
      const client = textOf(input.ClientId);
      const username = textOf(parameters.USERNAME);
      switch (input.AuthFlow) {
        case 'CUSTOM_AUTH': {
          const { account, attempt } = accounts.startSignIn(username);
          return challenge(account, attempt);
        }
        case 'USER_PASSWORD_AUTH': {
          const account = await accounts.checkPassword(username, textOf(parameters.PASSWORD));
          return signedIn(await tokens.startSession(account, client));
        }
        case 'REFRESH_TOKEN_AUTH':
        case 'REFRESH_TOKEN': {
          const fresh = await tokens.refresh(textOf(parameters.REFRESH_TOKEN), client);
          if (!fresh) throw new IdentityFailure('NotAuthorizedException', 'Refresh Token has been revoked');
          const { RefreshToken: _, ...result } = signedIn(fresh).AuthenticationResult;
          return { AuthenticationResult: result, ChallengeParameters: {} };
        }
        default:
          throw new IdentityFailure(
            'InvalidParameterException',
            `${textOf(input.AuthFlow)} flow not enabled for this client`,
          );
      }
    },

    async RespondToAuthChallenge(input) {
      if (input.ChallengeName !== 'CUSTOM_CHALLENGE') {
        throw new IdentityFailure('InvalidParameterException', 'There is no such challenge.');
      }
      const responses = isRecord(input.ChallengeResponses) ? input.ChallengeResponses : {};
      const attempt = textOf(input.Session);
      const account = accounts.answerSignIn(attempt, textOf(responses.ANSWER));
      if (account) return signedIn(await tokens.startSession(account, textOf(input.ClientId)));
      // A wrong answer gets the same question again.
      return challenge(accounts.find(textOf(responses.USERNAME)), attempt);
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
      tokens.revoke(textOf(input.Token));
      return {};
    },

    async DeleteUser(input) {
      removeAccount((await callerOf(input)).id);
      return {};
    },
  };

  async function callerOf(input: Json): Promise<AccountRow> {
    const caller = await tokens.check(textOf(input.AccessToken));
    const account = caller && accounts.get(caller.accountID);
    if (!account) throw new IdentityFailure('NotAuthorizedException', 'Access Token has been revoked');
    return account;
  }

  return {
    'POST /identity': async ({ request }) => {
      const target = String(request.headers['x-amz-target'] ?? '');
      const name = target.startsWith(PREFIX) ? target.slice(PREFIX.length) : '';
      try {
        if (!Object.hasOwn(operations, name)) {
          throw new IdentityFailure('UnknownOperationException', 'There is no such operation.');
        }
        return amazonJson(await operations[name]?.(await readJson(request)));
      } catch (error) {
        if (!(error instanceof IdentityFailure)) throw error;
        return amazonJson({ __type: error.code, message: error.message }, 400, {
          'x-amzn-errortype': `${error.code}:`,
        });
      }
    },
  };
}

function amazonJson(value: unknown, status = 200, headers = {}): Reply {
  return {
    ...json(value, status),
    headers: { 'Content-Type': 'application/x-amz-json-1.1', 'Cache-Control': 'no-store', ...headers },
  };
}

function readAttributes(list: unknown): Record<string, string> {
  const attributes: Record<string, string> = {};
  for (const entry of Array.isArray(list) ? list : []) {
    if (isRecord(entry) && entry.Name && entry.Value) attributes[textOf(entry.Name)] = textOf(entry.Value);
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
