import { dayText, yearLessADay } from '@app/services/dates';

/** A device's warranty begins when it goes to a customer, and lasts a year. */
export const warrantyFrom = (today = new Date()) => ({
  DefaultWarnty: dayText(yearLessADay(today)),
  convertedDate: dayText(today),
});
