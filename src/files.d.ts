// What the bundler answers for the files that the app brings along.

declare module '*.png' {
  const picture: number;
  export default picture;
}

declare module '*.jpg' {
  const picture: number;
  export default picture;
}

declare module '*.ttf' {
  const font: number;
  export default font;
}
