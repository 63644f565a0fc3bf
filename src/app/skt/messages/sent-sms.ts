export interface SentSms {
  category: string;
  fromMobile: string;
  toMobile: string;
  msg: string;
  eventTimeStamp: string;
  serverTimeStamp: string;
}
