export interface Parent {
  /** The parent's ID, which isn't always an e-mail address. */
  emailAddress: string;
  parentFsName: string;
  parentLsName: string;
  address: string;
  /** The parent's e-mail address, despite the name. */
  fax: string;
  contactNo: string;
  city: string;
  state: string;
  pin: string;
}
