import { StyleSheet, Text, View } from 'react-native';
import { Avatar } from '#/components/person/Avatar';
import { Sheet } from '#/components/sheets/Sheet';
import { SheetGroup, SheetRow } from '#/components/sheets/SheetRow';
import { useTheme } from '#/components/theme';
import type { ShareLayer } from '#/contract/overlays';
import type { Person } from '#/lib/person';
import { VoicePostModal } from '#/screens/voice/VoicePostModal';
import { MomentPostScreen } from '../../moments/MomentPostScreen';

/** A shared post whose card was tapped: its menu, then the post itself. */
export interface SharedPostOpen {
  layer: ShareLayer;
  opened: boolean;
}

interface Props {
  shared: SharedPostOpen | null;
  onChange: (shared: SharedPostOpen | null) => void;
  token: string;
  me: string;
  onOpenUser?: (person: Person) => void;
}

export function SharedPost({ shared, onChange, token, me, onOpenUser }: Props) {
  const layer = shared?.layer;
  const isVoice = layer?.kind === 'voice';
  const close = () => onChange(null);
  const openUser = (person: Person) => {
    close();
    onOpenUser?.(person);
  };
  const page = { token, me, onClose: close, onOpenUser: openUser };
  return (
    <>
      <Sheet open={!!shared && !shared.opened} onClose={close}>
        {layer && (
          <>
            <Header layer={layer} />
            <SheetGroup>
              {!!layer.username && (
                <SheetRow
                  icon="user"
                  title="Open profile"
                  onPress={() => openUser({ username: layer.username, user_id: layer.user_id })}
                />
              )}
              <SheetRow
                icon={isVoice ? 'waveform' : 'image'}
                title={isVoice ? 'View voice post' : 'View moment'}
                onPress={() => onChange({ layer, opened: true })}
              />
            </SheetGroup>
          </>
        )}
      </Sheet>
      {shared?.opened && isVoice && <VoicePostModal id={shared.layer.post_id} {...page} />}
      {shared?.opened && !isVoice && <MomentPostScreen open postId={shared.layer.post_id} {...page} />}
    </>
  );
}

function Header({ layer }: { layer: ShareLayer }) {
  const theme = useTheme();
  const { username, name, avatar_kind, avatar_ref } = layer;
  const kind = layer.kind === 'voice' ? 'Voice post' : layer.media_kind === 'video' ? 'Video' : 'Photo';
  return (
    <View style={styles.header}>
      <Avatar size={44} name={name} avatarKind={avatar_kind} avatarRef={avatar_ref} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={[styles.username, { color: theme.text }]}>
          {username ? `@${username}` : name}
        </Text>
        <Text style={[styles.kind, { color: theme.text2 }]}>{kind} on Kivo</Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  header: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 6, paddingBottom: 12 },
  texts: { flex: 1, minWidth: 0 },
  username: { fontSize: 15.5, fontWeight: '700' },
  kind: { fontSize: 13, marginTop: 2 },
});
