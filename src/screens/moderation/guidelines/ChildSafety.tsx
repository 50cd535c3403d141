import type { ReactNode } from 'react';
import { B, Callout, H, LI, Mail, P, PolicyLink, Title } from './blocks';

export const CHILD_SAFETY: readonly (readonly [key: string, section: ReactNode])[] = [
  [
    'top',
    <Title key="top" title="Child safety standards">
      These are our published standards against child sexual abuse and exploitation (CSAE). They are the same
      that we give to our app store (Google Play) and to the public.
    </Title>,
  ],
  [
    'zero',
    <Callout key="zero" title="Zero tolerance">
      <P>
        Child sexual abuse material, sexual content that involves anybody under 18, grooming and every other
        approach of that kind to a minor, and sextortion are banned. The ban holds everywhere in Kivo: in
        posts, stories, notes, comments, profiles, calls and private messages.
      </P>
    </Callout>,
  ],
  [
    'age',
    <>
      <H>Who can use Kivo</H>
      <LI>You have to be at least 13. We ask for the date of birth when you sign up.</LI>
      <LI>Accounts of children under 13 are closed as soon as we learn of them.</LI>
      <LI>Kivo shares no location, and strangers never see a date of birth.</LI>
      <LI>
        Being matched with strangers for random voice calls is switched off. If it ever comes back, it will be
        for adults (18+) only.
      </LI>
    </>,
  ],
  [
    'teens',
    <>
      <H>Staying safe — tips for teens and parents</H>
      <LI>
        Turn on <B>Private account</B> in Settings: then only people you approve see what you post.
      </LI>
      <LI>Keep your school, your address and your phone number from people you only know online.</LI>
      <LI>
        Somebody asks for secret photos, or for secrets? Block them, report them, and tell an adult you trust.
        You have done nothing wrong.
      </LI>
      <LI>Never meet somebody from the internet without an adult you trust knowing when and where.</LI>
    </>,
  ],
  [
    'report',
    <>
      <H>How to report a child-safety concern</H>
      <LI>
        Choose <B>Report</B> and then <B>Child safety concern</B>, in the ••• menu of a profile, a voice post
        or a Moment, or by holding a chat message. No screenshot is needed.
      </LI>
      <LI>
        Or write to <Mail /> at any time.
      </LI>
      <LI>Never save, screenshot or pass on abuse material, not even as proof.</LI>
      <LI>If a child is in danger right now, call your local emergency number first.</LI>
    </>,
  ],
  [
    'do',
    <>
      <H>What we do</H>
      <LI>Reports about the safety of a child are reviewed before all others.</LI>
      <LI>The content is removed, and the accounts involved are banned for good.</LI>
      <LI>
        We keep the records that the law asks for and report confirmed cases to the National Center for
        Missing & Exploited Children (NCMEC), or to the police or child-protection body of the country
        concerned.
      </LI>
      <LI>We work with law enforcement wherever a child can be helped.</LI>
    </>,
  ],
  [
    'contact',
    <>
      <H>Child safety point of contact</H>
      <P>
        Parents, guardians, safety organisations and authorities reach our child-safety team at <Mail />.
      </P>
      <H>Public version</H>
      <P>
        This policy is also published at <PolicyLink />.
      </P>
    </>,
  ],
];
