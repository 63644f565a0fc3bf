/** The build embeds these images in the code as data URLs. */
declare module '*.png' {
  const address: string;
  export default address;
}
