import { act, waitFor } from '@testing-library/react';
import { expect, test } from 'vitest';
import { createDummyNotification, createDummyRegistrationCode } from '../dummyCreators';
import {
  RegistrationCodeShareContainer,
  RegistrationCodesContainer,
} from '../registrationCodes/registrationCodeContainers';
import type { MoreCodesRequestStatus } from '../schema';
import { listOf, mockService, renderContainer } from '../testing/mockService';
import {
  NotificationCountContainer,
  NotificationsContainer,
  NotificationsSetReadContainer,
  UnreadNotificationCountQueryAndVars,
} from './notificationContainers';

test('notifications fetch one page at a time, and reading them lowers the badge, never below zero', async () => {
  const { client, requests } = mockService(({ operationName, variables: { filters } }) => {
    if (operationName === 'NotificationCount') {
      return { getNotifications: { __typename: 'NotificationConnection', totalCount: 2 } };
    }
    if (operationName === 'NotificationsSetRead') {
      return {
        setNotificationsRead: filters.ids.map((id: string) => ({
          ...createDummyNotification(id),
          status: 'READ',
        })),
      };
    }
    const ids = filters?.after ? ['2', '3'] : ['1', '2'];
    const page = ids.map((id) => createDummyNotification(id));
    return {
      getNotifications: listOf('Notification', page, { hasNextPage: !filters?.after, totalCount: 3 }),
    };
  });
  const list = renderContainer(client, NotificationsContainer, {});
  const badge = renderContainer(client, NotificationCountContainer, UnreadNotificationCountQueryAndVars);
  const read = renderContainer(client, NotificationsSetReadContainer, {});
  await list.last.fetchMore();
  await waitFor(() => expect(badge.last.count).toBe(2));

  await act(async () => {
    await Promise.all([list.last.fetchMore(), list.last.fetchMore()]);
    await list.last.fetchMore();
  });
  const statuses = () => list.last.notifications.map(({ id, status }) => `${id} ${status}`);
  await waitFor(() => expect(statuses()).toEqual(['1 UNREAD', '2 UNREAD', '3 UNREAD']));
  expect(requests).toHaveLength(3);

  await act(() => read.last.setRead(['1', '2', '3']));
  await waitFor(() => expect(statuses()).toEqual(['1 READ', '2 READ', '3 READ']));
  expect(badge.last.count).toBe(0);
});

test.each<[MoreCodesRequestStatus, MoreCodesRequestStatus]>([
  ['NOT_REQUESTABLE', 'REQUESTABLE'],
  ['REQUESTED', 'REQUESTED'],
])('sharing the last code when the request status is %s', async (before, after) => {
  const codes = [
    { ...createDummyRegistrationCode('a'), shareStatus: 'SHARED' },
    createDummyRegistrationCode('b'),
  ];
  const { client } = mockService(({ operationName }) =>
    operationName === 'RegistrationCodes'
      ? { getRegistrationCodes: { ...listOf('RegistrationCode', codes), moreCodesRequestStatus: before } }
      : { shareRegistrationCode: { ...codes[1], shareStatus: 'SHARED' } },
  );
  const list = renderContainer(client, RegistrationCodesContainer, {});
  await waitFor(() => expect(list.last.moreCodesStatus).toBe(before));
  const share = renderContainer(client, RegistrationCodeShareContainer, {});
  await act(async () => {
    await share.last.shareCode('b');
  });
  await waitFor(() => expect(list.last.moreCodesStatus).toBe(after));
  expect(list.last.codes.map(({ shareStatus }) => shareStatus)).toEqual(['SHARED', 'SHARED']);
});
