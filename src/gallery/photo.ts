const landscape =
  '<svg xmlns="http://www.w3.org/2000/svg" width="300" height="400"><rect width="300" height="400" fill="#f7b267"/>' +
  '<circle cx="205" cy="120" r="46" fill="#fff3d6"/><path d="M0 250 90 150 190 270 240 210 300 280V400H0Z" fill="#7d4f50"/>' +
  '<path d="M0 320Q150 260 300 330V400H0Z" fill="#3d5a52"/></svg>';

/** A picture that needs no server. */
export const PHOTO = `data:image/svg+xml;charset=utf-8,${encodeURIComponent(landscape)}`;
