export interface Parent {
  /** The parent's id, which need not be an e-mail address. */
  emailAddress: string;
  parentFsName: string;
  parentLsName: string;
  address: string;
  /** The e-mail address. */
  fax: string;
  contactNo: string;
  city: string;
  state: string;
  pin: string;
}
