import {
  alert,
  chooseOptions,
  chooseSpreadsheet,
  clickButton,
  closeMessage,
  columnFilter,
  downloadSpreadsheet,
  expect,
  field,
  holdRequest,
  logIn,
  openPage,
  row,
  test,
  toast,
} from './fixtures.ts';

test('a school office sets up a route, uploads students and informs their parents', async ({ page, demo, world }) => {
  const fillAndSave = async (entries: Record<string, string>) => {
    for (const [label, text] of Object.entries(entries)) await field(page, label).fill(text);
    await clickButton(page, 'Save');
  };
  const expectToast = (text: string) => expect(toast(page).filter({ hasText: text })).toBeVisible();
  const { school } = world;
  demo.addStudents(2500);
  await logIn(page, 'lotus', 'lotus');

  await openPage(page, 'Tags');
  await clickButton(page, 'Add');
  await fillAndSave({ 'Tag id': '8300300001', 'Tag type': 'Passive' });
  await closeMessage(page, 'Tag Details Added Successfully');
  await openPage(page, 'Classes');
  await clickButton(page, 'Add');
  await fillAndSave({ 'Class id': '7', 'Section id': 'C' });
  await closeMessage(page, 'Class Details Added Successfully');
  await openPage(page, 'Parents');
  await clickButton(page, 'Add');
  await fillAndSave({
    'Contact number': '9000000088',
    'First name': 'Uma',
    'Last name': 'Pillai',
    Address: '4 Lake Road',
    'PIN code': '560001',
  });
  await closeMessage(page, 'Parent Details Added Successfully');

  await openPage(page, 'Routes and trips');
  await clickButton(page, 'Add');
  const vehicles = page.getByRole('combobox', { name: 'Vehicle' });
  await vehicles.click();
  await page.getByRole('listbox').getByRole('option').first().click();
  await fillAndSave({ 'Trip name': 'Early bus', 'Start time': '06:40', 'End time': '07:30' });
  await row(page, 'Early bus').getByText('Early bus').click();
  await clickButton(page, 'Edit');
  await fillAndSave({ 'Route name': 'BUS-N' });
  await row(page, 'BUS-N').getByRole('button', { name: 'Show Bus Stop' }).click();
  for (const [name, time, x] of [
    ['Mill Lane', '06:50', 200],
    ['Old Bridge', '07:05', 300],
  ] as const) {
    await clickButton(page.locator('app-bus-stop'), 'Add');
    await clickButton(page, 'Choose on the map');
    await page
      .locator('app-lat-long-map-picker canvas')
      .first()
      .click({ position: { x, y: 150 } });
    await clickButton(page, 'Use this place');
    await fillAndSave({ 'Bus stop': name, 'Arrival time': time });
    await expect(row(page, name)).toContainText(time);
  }
  await clickButton(page.locator('app-bus-stop'), 'Close');

  await openPage(page, 'Student upload');
  await page.getByRole('radio', { name: 'Old' }).click();
  await chooseOptions(page, 'Pick-up route', 'BUS-N');
  await chooseOptions(page, 'Drop route', 'BUS-Z');
  await chooseSpreadsheet(page, [
    ['Student Name', 'Roll No', 'Parent Name', 'Parent Mobile Number', 'Sex', 'ClassId', 'SecId'],
    ...Array.from({ length: 500 }, (_, i) => [`Pupil ${i}`, i + 1, 'Uma Pillai', 9100000000 + i, 'Female', 7, 'C']),
  ]);
  await clickButton(page, 'Upload');
  await closeMessage(page, 'Addded Successfully');

  await openPage(page, 'Students');
  // Users can type ahead while the choices are still loading.
  const loadClasses = await holdRequest(page, '/student/classIds');
  await clickButton(page, 'Add');
  await field(page, 'Class').fill('7');
  await field(page, 'Section').fill('C');
  await field(page, 'Parent').fill('9000000088');
  loadClasses();
  await page.getByRole('option', { name: 'Uma Pillai' }).click();
  await fillAndSave({
    Tag: '8300300001',
    Name: 'Nila Pillai',
    'Roll number': '501',
    'Date of birth': '2014-02-03',
    Address: '4 Lake Road',
    District: 'Suvarnapur',
    State: 'Karnataka',
    'PIN code': '560001',
  });
  await expectToast('Student Details Added Sucessfully');
  const openPartOfStudent = async (part: string) => {
    await columnFilter(page, 'Student Name').fill('Nila');
    await row(page, 'Nila Pillai').click();
    await clickButton(page, 'Edit');
    await clickButton(alert(page), part);
  };
  await openPartOfStudent('Route info');
  await chooseOptions(page, 'Pick-up trip', 'Early bus');
  await chooseOptions(page, 'Pick-up route', 'BUS-N');
  await chooseOptions(page, 'Pick-up stop', 'Old Bridge');
  await clickButton(page, 'Save');
  await expectToast('Student Details Route Info Updated sucessfully');
  await openPartOfStudent('alert info');
  await page.getByLabel('Boarded the bus').check();
  await clickButton(page, 'Save');
  await expectToast('Student Details Alert Info Updated Sucessfully');
  const nila = school.students.filterBy('tagId', '8300300001')[0];
  expect(school.findRide(nila, 'PickUp')).toMatchObject({
    trip: { routeName: 'BUS-N' },
    stop: { stopName: 'Old Bridge' },
  });
  expect(nila.alerts).toEqual({ alertmode: '1', alerts: ['BOARDED'] });

  // The spreadsheet includes all students, even if the list is filtered.
  const { table } = await downloadSpreadsheet(page, page.getByRole('button', { name: 'Excel' }));
  expect(table).toHaveLength(1 + school.students.length);
  expect(school.students.length).toBeGreaterThan(3000);

  await openPage(page, 'Messages to parents');
  await clickButton(page, 'New message');
  await chooseOptions(page, 'Route', 'BUS-N');
  await field(page, 'Message').fill('The early bus starts tomorrow');
  await clickButton(page, 'Send to BUS-N');
  await expectToast('Data added succesfully');
  expect(new Set(world.sms.map(({ to }) => to)).size).toBe(501);
});
