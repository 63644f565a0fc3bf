/** What a popup is about that acts on many devices: "1 device", "1,200 devices". */
export const deviceCount = ({ length }: readonly unknown[]) =>
  `${length.toLocaleString('en')} ${length === 1 ? 'device' : 'devices'}`;
