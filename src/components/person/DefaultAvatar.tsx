import { memo } from '#/lib/memo';
import { SvgPicture } from '#/platform/picture';

const SHOULDERS = 'M172 700V650C172 545 262 497 372 497C482 497 572 545 572 650V700';
const SILHOUETTE =
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 740 740">' +
  '<defs>' +
  '<clipPath id="disc"><circle cx="370" cy="370" r="338"/></clipPath>' +
  `<clipPath id="shoulders"><path d="${SHOULDERS}V740H172Z"/></clipPath>` +
  '<clipPath id="head"><circle cx="367" cy="353" r="113"/></clipPath>' +
  '</defs>' +
  '<circle cx="370" cy="370" r="338" fill="#c4c6c8"/>' +
  '<g clip-path="url(#disc)">' +
  `<path d="${SHOULDERS}Z" fill="#b9babc"/>` +
  '<g clip-path="url(#shoulders)">' +
  '<path d="M232 760C236 590 300 515 392 512C500 512 580 560 590 760Z" fill="#eeeff0"/>' +
  '</g>' +
  `<path d="${SHOULDERS}" fill="none" stroke="#000" stroke-width="20" stroke-linejoin="round"/>` +
  '</g>' +
  '<circle cx="367" cy="353" r="113" fill="#a3a4a6"/>' +
  '<g clip-path="url(#head)"><circle cx="400" cy="365" r="100" fill="#eeeff0"/></g>' +
  '<circle cx="367" cy="353" r="113" fill="none" stroke="#000" stroke-width="20"/>' +
  '<circle cx="370" cy="370" r="338" fill="none" stroke="#000" stroke-width="24"/>' +
  '</svg>';

/** Stands for a person without a picture. */
export const DefaultAvatar = memo(function DefaultAvatar({ size = 44 }: { size?: number }) {
  return <SvgPicture xml={SILHOUETTE} width={size} height={size} />;
});
