import { serverPaths } from '../src/app/services/server/server-paths.ts';
import {
  alert,
  chooseOptions,
  chooseSpreadsheet,
  clickButton,
  closeMessage,
  confirm,
  confirmRetry,
  doubleClick,
  expect,
  field,
  logIn,
  loseResponse,
  openPage,
  row,
  test,
  toast,
} from './fixtures.ts';

test('a school edits the details, bus trips and alerts of a student', async ({ page, demo, world }) => {
  const { students } = world.school;
  const openPart = async (name: string, part: string) => {
    await row(page, name).click();
    await clickButton(page, 'Edit');
    await clickButton(alert(page), part);
  };
  await logIn(page, 'lotus', 'lotus');
  await openPage(page, 'Students');

  // The student is missing from this response, so nothing can be saved until a retry succeeds.
  demo.respondWith('/student/get/studentdetails', { studentinfo: null, routeinfo: null }, 1);
  demo.respondWith(
    '/student/getParentname',
    [{ emailAddress: '9000000001', parentFsName: 'Sunita', parentLsName: 'Rao' }],
    1,
  );
  demo.respondWith('/tag/tagId', ['8300100001', '8300200001'], 1);
  await openPart('Om', 'Student info');
  await expect(page.getByRole('button', { name: 'Save', exact: true })).toBeDisabled();
  await clickButton(page, 'Try again');
  await expect(field(page, 'Section')).toHaveValue('B');
  await chooseOptions(page, 'Parent', 'Sunita Rao, 9000000001');
  await chooseOptions(page, 'Class', '5');
  await expect(field(page, 'Section')).toHaveValue('');
  await chooseOptions(page, 'Section', 'A');
  await chooseOptions(page, 'Tag', '8300100001');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('in use');
  await chooseOptions(page, 'Tag', '8300200001');
  await clickButton(page, 'Save');
  await expect(toast(page).filter({ hasText: 'Student Details Updated sucessfully' })).toBeVisible();
  await expect(row(page, 'Om')).toContainText('8300200001');
  const sentStudent = demo.requests('/student/update/studentdetails').at(-1)!.body;
  expect(sentStudent).toMatchObject({
    stin: 'ST108',
    studentName2: '--',
    parentId: '9000000001',
    classId: '5',
    sectionId: 'A',
    dob: '2012-09-14',
  });
  expect(sentStudent).not.toHaveProperty('messageAlert');

  demo.delay('/student/get/studentdetails', 1500, 1);
  await openPart('Asha Rao', 'Route info');
  await expect(field(page, 'Pick-up trip')).toBeFocused();
  await chooseOptions(page, 'Pick-up route', 'BUS-A');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Please Select Pickup Stop');
  await clickButton(page, 'Remove pick-up');
  await confirm(page, 'Are you sure you want to Delete PickUp?');
  await closeMessage(page, 'PickUp Successfully Deleted');
  await expect(page.getByRole('button', { name: 'Remove pick-up' })).toBeDisabled();
  await expect(field(page, 'Drop route')).toHaveValue('BUS-Z');
  await clickButton(page, 'Save');
  await expect(toast(page).filter({ hasText: 'Route Info Updated sucessfully' })).toBeVisible();
  expect(students.findBy('stin', 'ST101')).toMatchObject({ pickupStop: '', dropStop: expect.stringMatching(/\d/) });

  // The keys in these records vary from server to server.
  demo.respondWith('/student/getPreferences', [{ id: 2, modeName: 'Notification' }], 1);
  const types = { BOARDED: 'Boarded the bus', LEFT: 'Left the bus', ABSENT: 'Absent' };
  demo.respondWith(
    '/report/getAlerttype',
    Object.entries(types).map(([key, alert], id) => ({ id, key, alert })),
    1,
  );
  // Some servers store a student's alerts as a single comma-separated string.
  students.findBy('stin', 'ST101')!.alerts!.alerts = 'BOARDED,LEFT';
  await openPart('Asha Rao', 'alert info');
  await expect(page.getByRole('dialog', { name: 'Alerts about Asha Rao', exact: true })).toBeVisible();
  await chooseOptions(page, 'Alert mode', 'Notification');
  await page.getByLabel('Boarded the bus').uncheck();
  await page.getByLabel('Absent').check();
  await clickButton(page, 'Save');
  await expect(toast(page).filter({ hasText: 'Alert Info Updated Sucessfully' })).toBeVisible();
  expect(students.findBy('stin', 'ST101')!.alerts).toEqual({ alertmode: '2', alerts: ['LEFT', 'ABSENT'] });

  await clickButton(page, 'Delete');
  await expect(toast(page).filter({ hasText: 'Please select a row to delete' })).toBeVisible();
  await row(page, 'Om').click();
  await clickButton(page, 'Delete');
  await confirm(page, 'Are you sure you want to delete?');
  await expect(row(page, 'Om')).toHaveCount(0);
  expect(students.findBy('stin', 'ST108')).toBeUndefined();
});

test('a student with missing data can get a first bus trip and first alerts', async ({ page, demo }) => {
  const studentinfo = { studentName1: 'Asha Rao', classId: '5' };
  demo.respondWith('/student/get/studentdetails', { studentinfo, alertinfo: { alertmode: '', alerts: '' } });
  const openPart = async (part: string) => {
    await row(page, 'Asha Rao').click();
    await clickButton(page, 'Edit');
    await clickButton(alert(page), part);
  };
  await logIn(page, 'lotus', 'lotus');
  await openPage(page, 'Students');
  const types = { 3: 'Boarded the bus', 7: 'Absent' };
  demo.respondWith(
    '/report/getAlerttype',
    Object.entries(types).map(([key, label]) => ({ key: Number(key), label })),
    1,
  );
  await openPart('alert info');
  await chooseOptions(page, 'Alert mode', 'SMS');
  await page.getByLabel('Absent').check();
  await page.getByLabel('Boarded the bus').check();
  await clickButton(page, 'Save');
  await expect(toast(page).filter({ hasText: 'Alert Info Updated Sucessfully' })).toBeVisible();
  expect(demo.requests('/student/config/studentalert')[0].body).toMatchObject({ alertList: [7, 3] });
  await openPart('Route info');
  await chooseOptions(page, 'Pick-up trip', 'Morning');
  await chooseOptions(page, 'Pick-up route', 'BUS-A');
  demo.respondWith('/student/getstudent/geofence', null, 1);
  await page.getByRole('combobox', { name: 'Pick-up stop' }).click();
  await page.getByRole('option').first().click();
  await expect(page.getByText('This stop is not on the map yet.')).toBeVisible();
  // Stops recorded by drivers have no radius.
  demo.respondWith('/student/getstudent/geofence', { latlng: '12.9,77.5' }, 1);
  await page.getByRole('combobox', { name: 'Pick-up stop' }).click();
  await page.getByRole('option').last().click();
  await expect(page.getByLabel('Circle of')).toHaveValue('0');
  await clickButton(page, 'Save');
  await expect(toast(page).filter({ hasText: 'Route Info Updated sucessfully' })).toBeVisible();

  // The keys of parent records vary from server to server. If the app doesn't know any of them, the user can't choose a
  // parent.
  demo.respondWith('/student/getParentname', [{ id: 41, name: 'Sunita Rao' }], 1);
  demo.respondWith('/student/getParentname', [{ guardian: 41, called: 'Sunita Rao' }], 1);
  await openPart('Student info');
  await expect(page.getByText('The choices could not be loaded.')).toBeVisible();
  await field(page, 'Parent').fill('Sunita');
  await clickButton(page, 'Try again');
  await page.getByRole('option', { name: 'Sunita Rao, 41' }).click();
  await clickButton(page, 'Save');
  await expect.poll(() => demo.requests('/student/update/studentdetails')[0]?.body).toMatchObject({ parentId: '41' });
});

test("a parent's phone number can be changed, and a student can be saved without a date of birth", async ({
  page,
  demo,
}) => {
  await logIn(page, 'lotus', 'lotus');
  await openPage(page, 'Parents');
  await row(page, 'Bina Sen').click();
  await clickButton(page, 'Edit');
  await field(page, 'Contact number').fill('9000000006');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Parent Details Updated Successfully');
  await openPage(page, 'Students');
  await expect(row(page, 'Charu Sen')).toContainText('9000000006');
  await row(page, 'Charu Sen').click();
  await clickButton(page, 'Edit');
  await clickButton(alert(page), 'Student info');
  await expect(field(page, 'Parent')).toHaveValue('Bina Sen, 9000000006');
  await expect(field(page, 'Gender')).toHaveValue('F');
  await field(page, 'Name').fill('Charulata Sen');
  await clickButton(page, 'Save');
  await expect(row(page, 'Charulata Sen')).toBeVisible();
  expect(demo.requests('/student/update/studentdetails')[0].body).toMatchObject({
    parentId: '9000000005',
    sex: 'F',
    dob: '',
  });
});

test('students can be uploaded from a spreadsheet, and errors are shown', async ({ page, demo, world }) => {
  const header = ['Student Name', 'Roll No', 'Parent Mobile Number', 'ClassId', 'SecId'];
  const countBefore = world.school.students.length;
  await logIn(page, 'lotus', 'lotus');
  await openPage(page, 'Student upload');

  await chooseSpreadsheet(page, [['Pupil'], ['Nila']]);
  await clickButton(page, 'Upload');
  await closeMessage(page, "Check your excell file,don't enter blank spaces");
  await chooseSpreadsheet(page, [header, ['Nila', 7], ['Arun', '12A']]);
  await closeMessage(page, 'Roll Number Only Enter Numeric Value');
  await chooseSpreadsheet(page, [header, ['Nila', 7, 9000000001, 99]]);
  await clickButton(page, 'Upload');
  await expect(alert(page)).toHaveClass(/error/);
  await closeMessage(page, 'Row 2: There is no class 99');
  demo.respondWith('/student/upload/new/excel', { message: 'Error: 0 of 1 students added' }, 1);
  await chooseSpreadsheet(page, [header, ['Nila', 8]]);
  await clickButton(page, 'Upload');
  await expect(alert(page)).toHaveClass(/error/);
  await closeMessage(page, 'Error: 0 of 1 students added');
  demo.respondWith('/student/upload/new/excel', { message: 'Students Uploaded Successfully' }, 1);
  await chooseSpreadsheet(page, [header, ['Nila', 7]]);
  await clickButton(page, 'Upload');
  await expect(alert(page)).toHaveClass(/success/);
  await closeMessage(page, 'Students Uploaded Successfully');

  await page.getByRole('radio', { name: 'Old' }).click();
  await chooseSpreadsheet(page, [header, ['Nila', 7, 9000000001, 5, 'A'], ['Arun', 0]]);
  await clickButton(page, 'Upload');
  await closeMessage(page, 'Please Selct the Pick Up and Drop Route');
  await chooseOptions(page, 'Pick-up route', 'BUS-A');
  await chooseOptions(page, 'Drop route', 'BUS-Z');
  // No route matches this text. The students must not get the previous one instead.
  await page.getByRole('combobox', { name: 'Drop route' }).fill('Evening');
  await clickButton(page, 'Upload');
  await closeMessage(page, 'Please Selct the Pick Up and Drop Route');
  await page.getByRole('combobox', { name: 'Drop route' }).fill('BUS-Z');
  demo.fail('/student/upload/old/excel', 500, 1);
  await clickButton(page, 'Upload');
  await closeMessage(page, 'Please check Students to see whether they were added.');
  await doubleClick(page.getByRole('button', { name: 'Upload', exact: true }));
  await confirmRetry(page);
  await closeMessage(page, 'Addded Successfully');
  await expect(page.getByRole('radio', { name: 'New' })).toBeChecked();
  expect(world.school.students.length).toBe(countBefore + 2);
  const { value, ...sentDetails } = demo.requests('/student/upload/old/excel').at(-1)!.body as { value: object[] };
  expect(sentDetails).toEqual({
    companyId: 'lotus',
    branchId: 'lotus',
    createdby: 'lotus',
    PickUp: 'BUS-A',
    Drop: 'BUS-Z',
  });
  expect(value[0]).toMatchObject({ RollNo: '7', ParentMobileNumber: '9000000001', TagId: '' });
  expect(value[1]).toMatchObject({ RollNo: '' });

  await page.goto('/#/excel-validation');
  await expect(page.getByRole('heading', { name: 'Spreadsheet check' })).toBeVisible();
  await chooseSpreadsheet(page, [['StudentName'], ['Nila']]);
  await clickButton(page, 'Check');
  await expect(toast(page)).toContainText("check your excell file,don't enter blank spaces");
});

test('a student can be added with a bus trip, and a missing class from the same form', async ({
  page,
  demo,
  world,
}) => {
  await logIn(page, 'lotus', 'lotus');
  await openPage(page, 'Students');
  await page.goto('/#/student-addtional');
  await clickButton(page, 'New class');
  await field(page, 'Class id').fill('12');
  await field(page, 'Section id').fill('D');
  await clickButton(page.locator('app-class-additional'), 'Save');
  await closeMessage(page, 'Class Details Added Successfully');
  // The only match isn't the right tag if the user adds a new one.
  await field(page, 'Tag').fill('200002');
  await clickButton(page, 'New tag');
  await field(page, 'Tag id').fill('8300200009');
  await field(page, 'Tag type').fill('Card');
  await page.route(`**${serverPaths.tagAddition}*`, loseResponse, { times: 1 });
  await clickButton(page.locator('app-tag-additional'), 'Save');
  await closeMessage(page, 'Please check the choices to see whether it was saved.');
  await clickButton(page.locator('app-tag-additional'), 'Cancel');
  await expect(field(page, 'Tag')).toHaveValue('');
  await chooseOptions(page, 'Tag', '8300200009');
  await field(page, 'Name').fill('Nila');
  await chooseOptions(page, 'Class', '12');
  await chooseOptions(page, 'Section', 'D');
  await chooseOptions(page, 'Tag', '8300200002');
  await chooseOptions(page, 'Drop trip', 'Afternoon');
  await chooseOptions(page, 'Drop route', 'BUS-A');
  const stop = world.school.stops.find(
    ({ stopPointId }) => stopPointId === world.school.students.findBy('stin', 'ST101')!.dropStop,
  )!;
  await chooseOptions(page, 'Drop stop', stop.stopName);
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('This stop is not on this route and trip');
  await chooseOptions(page, 'Drop route', 'BUS-Z');
  await clickButton(page, 'Save');
  await expect(toast(page).filter({ hasText: 'Added Successfully' })).toBeVisible();
  await expect(page.getByRole('heading', { name: 'Students' })).toBeVisible();
  expect(demo.requests('/student/addStudent').at(-1)!.body).toMatchObject({ mode: 'NEW', messageAlert: null });
  expect(world.school.students.filterBy('tagId', '8300200002')).toMatchObject([
    { classId: '12', dropStop: stop.stopPointId },
  ]);

  // If a server lists stops as records instead of plain names, the app sends the stop's ID.
  demo.respondWith('/student/stop', [{ stopPointId: 31, stopName: 'Mill Lane' }]);
  await page.goto('/#/student-addtional');
  await chooseOptions(page, 'Class', '12');
  await chooseOptions(page, 'Section', 'D');
  await chooseOptions(page, 'Tag', '8300200009');
  await chooseOptions(page, 'Pick-up stop', 'Mill Lane');
  await clickButton(page, 'Save');
  await expect.poll(() => demo.requests('/student/addStudent').at(-1)!.body).toMatchObject({ pickupStop: '31' });
});
