import {
  alert,
  chooseOptions,
  clickButton,
  closeMessage,
  confirm,
  downloadSpreadsheet,
  expect,
  field,
  logIn,
  openPage,
  row,
  test,
  toast,
} from './fixtures.ts';

test('a school manages its parents, classes, gates and tags', async ({ page, demo, world }) => {
  await logIn(page, 'lotus', 'lotus');
  await openPage(page, 'Parents');
  await clickButton(page, 'Add');
  await clickButton(page, 'Save');
  await expect(field(page, 'Contact number')).toBeFocused();
  for (const [label, text] of [
    ['Contact number', '9000000001'],
    ['First name', 'Meera <b>'],
    ['Last name', 'Rao'],
    ['Address', '4 Lake Road'],
    ['PIN code', '560001'],
  ]) {
    await field(page, label).fill(text);
  }
  await clickButton(page, 'Save');
  await closeMessage(page, 'Contact number already exists');
  await field(page, 'Contact number').fill('9000000071');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Parent Details Added Successfully');

  await row(page, 'Meera <b>').click();
  await clickButton(page, 'Edit');
  await expect(field(page, 'PIN code')).toHaveAttribute('readonly');
  await field(page, 'Address').fill('5 Lake Road');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Parent Details Updated Successfully');
  await expect(row(page, 'Meera <b>')).toContainText('5 Lake Road');
  expect(world.school.parents.findBy('contactNo', '9000000071')).toMatchObject({ pin: '560001', parentLsName: 'Rao' });

  await row(page, '9000000001').click();
  await clickButton(page, 'Delete');
  await confirm(page, 'Are you sure you want to delete?');
  await expect(toast(page)).toContainText('Please Contact Support Team');
  await row(page, 'Meera <b>').click();
  await clickButton(page, 'Delete');
  await confirm(page, 'Are you sure you want to delete?');
  await expect(row(page, 'Meera <b>')).toHaveCount(0);

  await openPage(page, 'Classes');
  await clickButton(page, 'Add');
  await field(page, 'Class id').fill('11');
  await field(page, 'Section id').fill('A');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Class Details Added Successfully');
  await row(page, '11').click();
  await clickButton(page, 'Delete');
  await confirm(page, 'Are you sure you want to delete?');
  await expect(toast(page)).toContainText('Class Details Deleted Sucessfully');
  expect(demo.requests('/class/deleteClass')[0].query).toMatchObject({ sectionId: 'A', classId: '11' });

  await openPage(page, 'Gates');
  await page.getByRole('gridcell').first().click();
  await clickButton(page, 'Edit');
  await field(page, 'Device IMEI').fill('123');
  await clickButton(page, 'Save');
  await expect(page.getByText('Please enter 15 digits')).toBeVisible();
  await field(page, 'Device IMEI').fill('860000000000123');
  await clickButton(page, 'Save');
  await closeMessage(page, 'Gate Details Updated Successfully');
  await row(page, '860000000000123').click();
  demo.respondWith('/gate/deleteGate', 'Gate is in use by Route 7', 1);
  await clickButton(page, 'Delete');
  await confirm(page, 'Are you sure you want to delete?');
  await expect(toast(page)).toContainText('Not deleted: Gate is in use by Route 7');
  const requestCount = demo.requests('/gate/getGate').length;
  demo.fail('/gate/deleteGate', 500, 1);
  await clickButton(page, 'Delete');
  await confirm(page, 'Are you sure you want to delete?');
  await closeMessage(page, 'Please check the list to see whether it is still there.');
  await expect(row(page, '860000000000123')).toBeVisible();
  expect(demo.requests('/gate/getGate')).toHaveLength(requestCount + 1);

  await openPage(page, 'Tags');
  const usedTag = world.school.students.find(({ tagId }) => tagId)!.tagId;
  await row(page, String(usedTag)).click();
  await clickButton(page, 'Delete');
  await confirm(page, 'Are you sure you want to delete?');
  await closeMessage(page, 'Tag in use');
  const { table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Excel' }));
  expect(table[0]).toEqual(['Tag Id', 'tagType']);
});

test('a school enters holidays, and sends a message to the parents of a route', async ({ page, demo, world }) => {
  await logIn(page, 'lotus', 'lotus');
  await openPage(page, 'School days');
  await clickButton(page, 'Add');
  await chooseOptions(page, 'Type', 'Disable (school is closed)');
  await field(page, 'First day').fill('2031-05-02');
  await field(page, 'Last day').fill('2031-05-01');
  await field(page, 'Reason').fill('Heat <i>');
  await clickButton(page, 'Save');
  await expect(page.getByText('The end date is before the start date')).toBeVisible();
  await field(page, 'Last day').fill('2031-05-03');
  await clickButton(page, 'Save');
  await expect(toast(page)).toContainText('Added succesfully');
  await row(page, 'Heat <i>').click();
  await clickButton(page, 'Edit');
  await clickButton(page.locator('app-popup'), 'Delete');
  await confirm(page, 'Are you sure you want to delete!');
  await expect(row(page, 'Heat <i>')).toHaveCount(0);

  await openPage(page, 'Messages to parents');
  await clickButton(page, 'New message');
  await chooseOptions(page, 'Route', 'BUS-Z');
  await page.getByLabel('Message', { exact: true }).fill('The bus is late today');
  demo.fail('/report/broadcastsms', 500, 1);
  await clickButton(page, 'Send to BUS-Z');
  await closeMessage(page, 'Please check the list to see whether it was sent');
  await page.getByLabel('To parents on').selectOption('All');
  await clickButton(page, 'Send to all');
  await expect(toast(page)).toContainText('Data added succesfully');
  expect(demo.requests('/report/broadcastsms').at(-1)!.body).toMatchObject({ routeName: '', tripType: '' });
  await expect(row(page, 'The bus is late today').first()).toBeVisible();
  expect(world.sms.length).toBeGreaterThan(1);
  await expect(alert(page)).toHaveCount(0);
});
