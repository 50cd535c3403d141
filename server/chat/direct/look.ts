import * as check from '../../check';
import type { Core } from '../../core';
import { refuse } from '../../refusal';
import { addMessage } from '../acts';
import type { Side, Threads } from './threads';

const NICKNAME_UNITS = 200;

/** How a chat looks to both, and what each calls the other. */
export function look({ route, db }: Core, threads: Threads): void {
  route(
    '/dm/theme',
    ({ me, page, body }) => {
      const side = threads.mine(me.id, check.id(body.thread_id, 'The conversation'));
      const theme = check.optionalId(body.theme, 'The theme');
      const font = check.optionalId(body.font, 'The font');
      if (theme === null && font === null) refuse(400, 'The look is missing');
      threads.refuseBlocked(me.id, side.peer_id);
      db.run(
        'UPDATE threads SET theme = coalesce(?, theme), font = coalesce(?, font) WHERE id = ?',
        theme,
        font,
        side.thread_id,
      );
      const changes = [...(theme === null ? [] : [theme]), ...(font === null ? [] : [`font:${font}`])];
      const isOpen = threads.isOpen(side);
      if (isOpen) for (const text of changes) addMessage(db, side.thread_id, me.id, { kind: 'theme', text });
      threads.tellChange(side, page, isOpen);
    },
    { stopsInTimeout: true },
  );

  route(
    '/dm/nickname',
    ({ me, page, body }) => {
      const account = threads.named(me.id, body);
      const nickname = check.isBlank(body.nickname)
        ? null
        : check.name(body.nickname, 'The nickname', { most: NICKNAME_UNITS });
      const side = threads.open(me.id, account.id);
      if (nickname === (side.nickname || null)) return { nickname };
      db.run(
        'UPDATE thread_sides SET nickname = ? WHERE user_id = ? AND peer_id = ?',
        nickname,
        me.id,
        account.id,
      );
      // The peer would read the nickname in the chat: it must not be a way to write to people who don't accept
      // messages.
      const isWelcome = mayWrite(side);
      if (isWelcome) addMessage(db, side.thread_id, me.id, { kind: 'nickname', text: nickname ?? '' });
      threads.tellChange(side, page, isWelcome);
      return { nickname };
    },
    { stopsInTimeout: true },
  );

  function mayWrite(side: Side): boolean {
    return threads.blockOf(side.user_id, side.peer_id) === null && threads.isOpen(side);
  }
}
