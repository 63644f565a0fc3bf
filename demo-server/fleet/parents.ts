import type { Child } from '@app/parent-app/student-dashboard/student-dashboard.page';
import type { ParentSession } from '@app/shell/login/student-login.component';
import type { AndMore, Routes } from '../routes.ts';
import { sendSms } from '../outside/sms.ts';
import type { World } from '../world.ts';

/** Parents who follow the school buses of their children. */
export function parents({ web }: Routes, world: World) {
  const find = (mobileNo: string) => world.parents.find(parent => parent.mobileNo === mobileNo);

  web.get('/parentapp/checkUser', ({ query }) => ({ message: find(query.parentId) ? 'Available' : 'Not Available' }));

  web.get('/parentapp/otp', ({ query }) => {
    if (!find(query.contact)) return { message: 'failed' };
    sendSms(world, query.contact, query.message);
    return { message: 'sent' };
  });

  web.get('/parentapp/login', ({ query }): ParentSession[] => {
    const parent = find(query.parentId);
    if (!parent) return [];
    const mainmenu = JSON.stringify(['Log out']);
    return [{ mainmenu, logo: `/files/logo/${parent.schoolId}`, companyId: parent.schoolId, entryPoint: 'VTS' }];
  });

  web.get('/parentapp/dashboard', ({ query }) =>
    (find(query.parentId)?.children ?? []).map(({ stin, name, vin }): AndMore<Child> => ({
      stin,
      studentName1: name,
      classId: '5',
      sectionId: 'B',
      SelectedVin: world.vehicle(vin)?.record,
    })),
  );
}
