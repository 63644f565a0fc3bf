import { Injectable } from '@angular/core';

const createSampleRecords = <T>(count: number, createRecord: (i: number) => T) =>
  Array.from({ length: count }, (_, i) => createRecord(i));
const busNames = ['A', 'B', 'C', 'D', 'E', 'F', 'G', 'H', 'AB', 'AC', 'AD', 'AE', 'Z'];
const createSamplePhoneNumber = (i: number) => `90000005${String(i).padStart(2, '0')}`;

/** Sample data for a school. Our own screens load the real data with `Server` instead. */
@Injectable({ providedIn: 'root' })
export class SktService {
  /** Sample parents. */
  readonly objSkt = createSampleRecords(17, i => {
    const parent = Math.min(i, 2);
    return {
      userId: createSamplePhoneNumber(parent),
      roll: 'parent',
      parentName: ['Anil Sample', 'Beena Sample', 'Charles Sample'][parent],
      address: `${parent + 1} Sample Street`,
      emailaddress: `parent${parent + 1}@school.example`,
      contactno: createSamplePhoneNumber(parent),
    };
  });

  /** Sample students. */
  readonly objeSkt = createSampleRecords(10, i => ({
    rollno: `00${i + 1}`,
    firstname: `Student ${i + 1}`,
    lastname: '',
    tagid: '8300000000',
    gender: i % 2 ? 'Female' : 'Male',
    address: '1 Sample Street',
    class: 'VII',
    section: 'A1',
    contactno: createSamplePhoneNumber(0),
  }));

  readonly objtag = createSampleRecords(3, i => ({
    tagId: `830000000${i}`,
    tagType: 'Passive',
    associateStu: `Student ${i + 1}`,
    class: `STD ${i + 1}`,
    section: 'ABC'[i],
  }));

  readonly gateSkt = createSampleRecords(3, i => ({
    gateId: `100${i}`,
    gatename: `Gate ${i + 1}`,
    location: '1 Sample Street',
    description: 'Description',
    deviceIMEI: '8600000000',
  }));

  readonly schoolEnable = createSampleRecords(5, () => ({
    id: '1',
    fromDate: '2020-01-01',
    toDate: '2020-01-02',
    type: 'Enable',
    reason: 'Reason',
    single: 'true',
    multiple: 'false',
  }));

  readonly routeName = [...busNames.map(name => `BUS-${name}`), 'Route'];
  readonly vehicleNumber = ['KA01AA0001', 'KA01AA0002'];
  readonly trip = ['Pickup', 'Drop', 'Wokeup'];

  /** School bus trips. */
  readonly data = createSampleRecords(10, i => ({
    tripName: ['Morning', 'Afternoon', 'Evening'][i % 3],
    tripId: '1001',
    tripStartTime: ['07:30:00', '12:30:00', '16:30:00'][i % 3],
    tripEndTime: ['08:30:00', '13:30:00', '17:30:00'][i % 3],
    type: 'Pickup',
  }));

  /** Text messages from the school to parents. */
  readonly broadOdj = createSampleRecords(3, () => ({
    id: 'id',
    companyid: 'company',
    branchid: 'branch',
    userid: 'user',
    category: 'category',
    misc: 'misc',
    fmobile: 'from',
    tmobile: 'to',
    msg: 'message',
    msgtype: 'type',
    etime: 'time',
    stime: 'time',
  }));

  readonly students = createSampleRecords(11, i => ({
    studentName: `Student ${i + 1}`,
    section: 'A',
    standard: 'VII',
    driverName: 'Driver',
    driverContact: 9000000500,
    attenderName: 'Attender',
    attenderContact: 9000000501,
    plateNumber: 'KA01AA0001',
    boardingStatus: ['Boarded', 'Not boarded', 'Left'][i % 3],
    routeName: 'R1',
  }));
}
