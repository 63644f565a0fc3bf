/** Importing a PNG gives you a data URL, because the build inlines the image (see `loader` in angular.json). */
declare module '*.png' {
  const address: string;
  export default address;
}
