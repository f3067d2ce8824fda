import { useMemo } from 'react';
import { ScrollView, type StyleProp, type TextStyle } from 'react-native';
import { links } from '#/platform/links';
import { log } from '#/runtime';
import { KzText } from '#/ui/panelKit/KzText';
import { KzView } from '#/ui/panelKit/KzView';
import { TextStyles } from '#/ui/panelKit/TextStyles';
import { NotesConstants } from '../NotesConstants';
import { RichTextParser } from './RichTextParser';

/** A link inside a text, opened in the system's browser. @public */
export function NoteLinkView({ to, children }: { to: string; children: string }) {
  const open = () => links.open(to).catch((error) => log.warn('Failed to open a link of a note', error));
  return (
    <KzText style={TextStyles.link} onPress={open}>
      {children}
    </KzText>
  );
}

interface RichTextViewProps {
  children?: string;
  style?: StyleProp<TextStyle>;
  scrollable?: boolean;
  stopEventPropagation?: boolean;
}

/** Read-only text with its URLs rendered as links. */
export function RichTextView({
  children = '',
  style,
  scrollable = false,
  stopEventPropagation = true,
}: RichTextViewProps) {
  const spans = useMemo(
    () =>
      RichTextParser.parseText(children).map(({ text, type }, index) =>
        type === 'link' ? (
          // biome-ignore lint/suspicious/noArrayIndexKey: segments have no identity besides their position
          <NoteLinkView key={index} to={RichTextParser.forceHttps(text)}>
            {text}
          </NoteLinkView>
        ) : (
          text
        ),
      ),
    [children],
  );
  const text = <KzText style={style}>{spans}</KzText>;
  return (
    <KzView stopEventPropagation={stopEventPropagation}>
      {scrollable ? (
        <ScrollView style={{ maxHeight: NotesConstants.MAX_BODY_HEIGHT }}>{text}</ScrollView>
      ) : (
        text
      )}
    </KzView>
  );
}
