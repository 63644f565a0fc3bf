export interface Parent {
  /** Id of the parent. It isn't always an e-mail address. */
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
