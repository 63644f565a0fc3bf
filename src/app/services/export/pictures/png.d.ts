/** The build puts these pictures into the code, as data addresses. */
declare module '*.png' {
  const address: string;
  export default address;
}
