import type { ReactNode } from 'react';
import { B, H, LI, Mail, P, Title } from './blocks';

export const COMMUNITY_RULES: readonly (readonly [key: string, section: ReactNode])[] = [
  [
    'top',
    <Title key="top" title="Community rules">
      Kivo is a place to be heard: to tell what is on your mind, and to listen to people you would otherwise
      never have met. You have to be at least 13 to join. These rules go for everything you post or send here,
      in public and in private.
    </Title>,
  ],
  [
    'kind',
    <>
      <H>Be kind</H>
      <LI>
        Disagree as much as you like, but never harass, bully or threaten anybody, and never attack people for
        who they are.
      </LI>
      <LI>
        {"Other people's private details, photos and chats are theirs. Don't share them without a yes."}
      </LI>
      <LI>
        Speak as yourself. Pretending to be somebody else is not allowed, and that includes voices and
        pictures made by AI.
      </LI>
    </>,
  ],
  [
    'safe',
    <>
      <H>Keep it safe</H>
      <LI>No sexual content and no nudity.</LI>
      <LI>No violence, and nothing that encourages anybody to hurt themselves or others.</LI>
      <LI>No selling or buying of drugs, weapons or anything else that is illegal.</LI>
      <LI>No spam, no scams, and no followers or likes that were paid for.</LI>
      <LI>Post only what you made yourself or have the right to share.</LI>
    </>,
  ],
  [
    'tools',
    <>
      <H>Tools that put you in control</H>
      <LI>
        <B>Block</B>: neither of you sees or reaches the other any more, except in groups that you are both
        in. It is in the ••• menu of every profile.
      </LI>
      <LI>
        <B>Mute</B>: a chat stays, without its notifications. Press and hold it in your messages.
      </LI>
      <LI>
        <B>Private account</B>: only people you have approved see what you post. Settings, under Privacy.
      </LI>
      <LI>
        <B>Hide story from</B>: chosen people never see your stories. Settings, under Privacy.
      </LI>
      <LI>
        <B>Sensitive content</B>: you decide how much is covered before you tap it. Settings, under Privacy.
      </LI>
      <LI>
        <B>Not interested</B>: you get less of what a post is about. It is in the ••• menu of every post.
      </LI>
    </>,
  ],
  [
    'report',
    <>
      <H>How to report</H>
      <LI>
        A person: open their profile, tap ••• and choose <B>Report</B>.
      </LI>
      <LI>
        A voice post or a Moment: tap its ••• and choose <B>Report</B>.
      </LI>
      <LI>
        {"A chat message: press and hold somebody else's message and choose "}
        <B>Report</B>.
      </LI>
      <P>
        You pick a reason and may add details. We ask for a screenshot with every report but those about the
        safety of a child. The person you report is never told who it was.
      </P>
    </>,
  ],
  [
    'delete',
    <>
      <H>Deleting your account</H>
      <P>
        You can delete your account at any time in Settings, under Security. Your profile, posts, messages and
        files go with it. Only reports of abuse and child-safety records are kept, because the law asks for
        them.
      </P>
    </>,
  ],
  [
    'what',
    <>
      <H>What we do about it</H>
      <LI>Automatic checks cover sensitive posts or show them to fewer people.</LI>
      <LI>Every report is read by our moderation team, those about the safety of a child first.</LI>
      <LI>
        What breaks the rules is taken down. Who breaks them badly or again and again is banned for good and
        signed out everywhere.
      </LI>
      <LI>
        We make mistakes, too. If you think a decision was wrong, write to <Mail />.
      </LI>
    </>,
  ],
];
