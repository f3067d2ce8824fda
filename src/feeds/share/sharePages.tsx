/*
 * Renders the bodies of the share sheet: the icons for sharing, saving and reporting, the
 * confirmation before a report is emailed, and the list of mesh files. The components keep no
 * state. Flags for installed apps, loading and ownership all come in on `sheet`, and nearly every
 * press calls one of its methods. The exception is the report icons, which hand a kind to
 * `onReport`; the report page then words itself from `sheet.reportType`. None of the components
 * decides which body is on show.
 */
import { type ReactNode, useContext } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { COPIES } from '#/core/constants/COPIES';
import { FlagsContext } from '#/core/flags/FlagsContext';
import { device } from '#/platform/device';
import { Colors } from '#/ui/appKit/Colors';
import { PrimaryButton } from '#/ui/appKit/PrimaryButton';
import { Text } from '#/ui/appKit/Text';
import { SheetHeader, SheetTextButton } from '../sheetParts';
import { IconPresentational as ShareIcon } from './IconPresentational';
import type { ReportKind } from './reportEmail';
import type { SpaceShareState } from './SpaceShareController';

/**
 * A row of icons that scrolls sideways when it is wider than the sheet. With few icons the content
 * stretches to the row's width and is centred. A crowded row starts at the left edge instead, with
 * 12 points of padding at both ends.
 */
function IconRow({ isCrowded, children }: { isCrowded: boolean; children: ReactNode }) {
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={styles.iconRow}
      contentContainerStyle={[styles.icons, isCrowded && styles.crowded]}
    >
      {children}
    </ScrollView>
  );
}

/**
 * Instagram, Messenger and Whatsapp get an icon only when their flag is set. Instagram goes
 * through `shareSingle`, the other named targets through `shareLink`. The More icon shows no
 * loading state on iOS, even while `loadingMore` is true. The report icons are left out when
 * `isCurrUsers` is set.
 */
export function SharePage({
  sheet,
  onReport,
}: {
  sheet: SpaceShareState;
  /**
   * Receives 'capture' or 'user', according to the icon pressed.
   */
  onReport: (kind: ReportKind) => void;
}) {
  // The flag does two things: it adds the mesh icon, and it renames "Download" to "Download Video"
  // so that the two downloads can be told apart.
  const { enableMobileMeshDownload } = useContext(FlagsContext).settings;
  // `shareLink` is called here without its object, and other methods are passed on as bare
  // handlers, so none of them may rely on `this`.
  const { hasInstagram, hasMessenger, hasWhatsapp, shareLink } = sheet;
  // Text, Twitter and More are always present, so the first row holds three to six icons. Two
  // optional apps make five, which counts as crowded. Both rows get the same value, so that they
  // line up in the same way although the second has its own number of icons.
  const isCrowded = [hasInstagram, hasMessenger, hasWhatsapp].filter(Boolean).length >= 2;
  return (
    <>
      <SheetHeader title="Share" />
      <View style={styles.iconRows}>
        <IconRow isCrowded={isCrowded}>
          <ShareIcon
            iconTitle="Text"
            imageSource="icon-text"
            onPress={() => shareLink('text')}
            loading={sheet.loadingText}
          />
          {hasInstagram && (
            <ShareIcon
              iconTitle="Instagram"
              imageSource="icon-instagram"
              onPress={() => sheet.shareSingle('instagram')}
              loading={sheet.loadingInstagram}
            />
          )}
          <ShareIcon
            iconTitle="Twitter"
            imageSource="icon-twitter"
            onPress={() => shareLink('twitter')}
            loading={sheet.loadingTwitter}
          />
          {hasMessenger && (
            <ShareIcon
              iconTitle="Messenger"
              imageSource="icon-messenger"
              onPress={() => shareLink('messenger')}
              loading={sheet.loadingMessenger}
            />
          )}
          {hasWhatsapp && (
            <ShareIcon
              iconTitle="Whatsapp"
              imageSource="icon-whatsapp"
              onPress={() => shareLink('whatsapp')}
              loading={sheet.loadingWhatsapp}
            />
          )}
          <ShareIcon
            iconTitle="More"
            imageSource="icon-more"
            onPress={sheet.shareSpaceNative}
            loading={sheet.loadingMore && device.os !== 'ios'}
          />
        </IconRow>
        <IconRow isCrowded={isCrowded}>
          <ShareIcon
            iconTitle="Copy Link"
            imageSource="icon-copy-link"
            onPress={sheet.copyLink}
            loading={sheet.loadingCopy}
          />
          <ShareIcon
            iconTitle={enableMobileMeshDownload ? 'Download Video' : 'Download'}
            imageSource="icon-download"
            onPress={sheet.saveVideo}
            loading={sheet.loadingSave}
          />
          {enableMobileMeshDownload && (
            <ShareIcon
              iconTitle="Download Mesh"
              imageSource="icon-download-3d"
              onPress={sheet.showMeshContainer}
              loading={sheet.loadingMesh}
              testID="share_download_mesh_button"
            />
          )}
          {!sheet.isCurrUsers && (
            <>
              <ShareIcon
                iconTitle="Report this capture"
                imageSource="icon-report"
                onPress={() => onReport('capture')}
              />
              <ShareIcon
                iconTitle="Report this user"
                imageSource="icon-report-user"
                onPress={() => onReport('user')}
              />
            </>
          )}
        </IconRow>
      </View>
      <SheetTextButton
        text={sheet.isInPublish ? 'Done' : 'Cancel'}
        onPress={sheet.close}
        testID="share_close_button"
      />
    </>
  );
}

/**
 * Shared by the body texts and the link nested in one of them. The link spreads these props first
 * and sets its own colour afterwards; in the other order it would turn grey. `as const` keeps
 * 'center' a literal type instead of widening it to `string`.
 */
const BODY = { compact: true, size: 14, lineHeight: 24, color: Colors.Grey, textAlign: 'center' } as const;

/**
 * Asks the user to read the guidelines before writing. Showing this page starts no report: only
 * EMAIL US calls `emailReport`, while CANCEL closes the sheet. The link is a `Text` inside a
 * `Text`, so it wraps with the sentence around it.
 */
export function ReportPage({ sheet }: { sheet: SpaceShareState }) {
  // Inserted into the sentences as it stands, so it has to read as a singular noun: 'user' gives
  // "You are reporting this user".
  const kind = sheet.reportType;
  return (
    <>
      <SheetHeader title={`You are reporting this ${kind}`} />
      <View style={styles.report}>
        <Text {...BODY}>
          Emailing us to report a {kind} means that it violates our{' '}
          <Text {...BODY} bold color={Colors.Purple} onPress={sheet.openCommunityStandardsDrawer}>
            Community Guidelines
          </Text>
          . Please read the standards to confirm this {kind} is in violation.
        </Text>
      </View>
      <View style={styles.reportButtons}>
        <SheetTextButton text="CANCEL" onPress={sheet.close} testID="cancel_report_button" />
        <PrimaryButton
          small
          text="EMAIL US"
          onPress={sheet.emailReport}
          testID="report_email_button"
          style={{ button: styles.button }}
        />
      </View>
    </>
  );
}

/**
 * Shows one row for each entry of `attachments`, in the order of the object's keys. The name
 * selects the label and is also the React key, which is unique because object keys are. An entry
 * without a URL keeps its row, but its button is disabled and gets another caption and test ID: a
 * name of 'model' gives `model_disabled_button` instead of `model_button`.
 */
export function MeshPage({ sheet }: { sheet: SpaceShareState }) {
  return (
    <>
      <SheetHeader title={COPIES.MESH_SHARE_CONTAINER_TITLE} />
      <View style={styles.mesh}>
        <Text {...BODY}>{COPIES.MESH_SHARE_CONTAINER_DESCRIPTION}</Text>
        {Object.entries(sheet.attachments).map(([name, url]) => (
          <View key={name} style={styles.meshRow}>
            <Text compact bold size={16} lineHeight={24} color={Colors.Black}>
              {COPIES.MESH_GET_ATTACHMENT_COPY_FROM_KEY(name)}
            </Text>
            <PrimaryButton
              small
              text={url ? COPIES.MESH_SHARE_AVAILABLE_BUTTON_NAME : COPIES.MESH_SHARE_UNAVAILABLE_BUTTON_NAME}
              disabled={!url}
              onPress={() => sheet.shareMeshNative(url)}
              testID={url ? `${name}_button` : `${name}_disabled_button`}
              style={{ button: styles.button }}
            />
          </View>
        ))}
      </View>
      <SheetTextButton text="CANCEL" onPress={sheet.close} testID="cancel_share_mesh_button" />
    </>
  );
}

/**
 * `iconRow` turns off the growth that a `ScrollView` has by default; otherwise the two rows would
 * stretch to share the height instead of sitting together in the middle. The fixed button width
 * keeps the mesh buttons equally wide whatever their caption.
 */
const styles = StyleSheet.create({
  iconRows: { flex: 1, justifyContent: 'center', gap: 24, paddingTop: 12 },
  iconRow: { flexGrow: 0 },
  icons: { flexGrow: 1, justifyContent: 'center', alignItems: 'flex-start' },
  crowded: { justifyContent: 'flex-start', paddingHorizontal: 12 },
  report: { flex: 1, justifyContent: 'center', paddingHorizontal: 36 },
  reportButtons: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    paddingHorizontal: 24,
    paddingBottom: 24,
  },
  button: { width: 144 },
  mesh: { flex: 1, justifyContent: 'space-evenly', paddingHorizontal: 24 },
  meshRow: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
});
