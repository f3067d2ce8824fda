import { type ReactNode, useMemo, useState } from 'react';
import { useStableCallback } from '#/ui/useStableCallback';
import { CaptureSessions } from '../CaptureSessions';
import type { ProfileTab } from './profileTabs';
import { type SpaceSource, type UnfinishedOptions, useTabSpaces, useUnfinishedSpaces } from './spaceSources';

/** The screen prop that holds each tab's scroll offset. */
const OFFSET_PROPS = {
  PUBLIC: 'offsetPublic',
  PERSONAL: 'offsetPersonal',
  DRAFT: 'offsetDraft',
  PENDING: 'offsetPending',
} as const;

type Offsets = Partial<Record<(typeof OFFSET_PROPS)[ProfileTab], number>>;

export interface ProfileTabData extends SpaceSource {
  tab: ProfileTab;
  setTab(tab: ProfileTab): void;
  offset: number;
  setOffset(offset: number): void;
}

type SourceProps = Omit<UnfinishedOptions, 'sessions'> & { children(source: SpaceSource): ReactNode };

function TabSpaces({
  tab,
  userID,
  skipUpdate,
  children,
}: SourceProps & { tab: Exclude<ProfileTab, 'PENDING'> }) {
  return children(useTabSpaces(tab, userID, skipUpdate));
}

function PendingSpaces({ children, ...options }: SourceProps & UnfinishedOptions) {
  const { groups, loading, error, retry } = useUnfinishedSpaces(options, { first: 10, sort: 'CREATED' });
  const spaces = useMemo(() => [...groups.processing, ...groups.uploading, ...groups.pending], [groups]);
  return children({ spaces, loading, error, retry, query: null });
}

interface Props extends Omit<SourceProps, 'children'> {
  /** The initial tab. */
  tab: ProfileTab;
  onChangeTab?(tab: ProfileTab): void;
  offsets: Offsets;
  setOffsets(changed: Offsets): void;
  children(data: ProfileTabData): ReactNode;
}

/** Holds the current tab and runs its source. Each tab mounts its child anew. */
export function MultiTabProfileController({
  tab: initialTab,
  onChangeTab,
  offsets,
  setOffsets,
  children,
  ...options
}: Props) {
  // A link can name any tab.
  const [tab, selectTab] = useState(Object.hasOwn(OFFSET_PROPS, initialTab) ? initialTab : 'PENDING');
  const setTab = useStableCallback((next: ProfileTab) => {
    selectTab(next);
    onChangeTab?.(next);
  });
  const offsetProp = OFFSET_PROPS[tab];
  const render = (source: SpaceSource) =>
    children({
      ...source,
      tab,
      setTab,
      offset: offsets[offsetProp] ?? 0,
      setOffset: (offset) => setOffsets({ [offsetProp]: offset }),
    });

  if (tab !== 'PENDING') {
    return (
      <TabSpaces key={tab} tab={tab} {...options}>
        {render}
      </TabSpaces>
    );
  }
  return (
    <CaptureSessions>
      {(sessions) => (
        <PendingSpaces sessions={sessions} {...options}>
          {render}
        </PendingSpaces>
      )}
    </CaptureSessions>
  );
}
