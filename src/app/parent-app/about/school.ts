export interface School {
  schoolName: string;
  mailId: string;
  contactNo: string;
  address: string;
  describe: string;
}
