import type { Routes } from './routes.ts';
import { addCompany, type World } from './world.ts';

interface NewCompany {
  companyID: string;
  companyName: string;
  contactNo: string;
}

/** How a company comes into being: itself, its fleet manager, its administrator. */
export function companies({ web }: Routes, world: World) {
  /** "Available" means that somebody has the number already. */
  web.get('/global/validate/contact', ({ query }) => ({
    message: world.companies.some(({ id, phone }) => [id, phone].includes(query.contactNo))
      ? 'Available'
      : 'Not Available',
  }));

  web.post<NewCompany>('/user/provider/company', ({ body }) => {
    const message = world.company(body.companyID) ? 'Company already exist.' : 'Company added successfully.';
    if (world.company(body.companyID)) return { message, 'Error Message': message };
    const company = addCompany(world, body.companyID, body.companyName);
    company.users = [];
    company.phone = body.contactNo;
    return { message, Message: message };
  });

  web.post('/global/newFleetCreation', ({ body }) => {
    const { userName: id, password, emailId: email, contactNo: mobileNo } = body;
    world.company(body.companyId)?.users.push({ id, password, email, mobileNo, initialPage: 'dashboard' });
    return { result: 'persisted' };
  });

  web.post('/global/companyCreation', ({ body }) => ({
    result: world.company(body.companyId)?.users.length ? 'updated successfully' : 'failed',
  }));
}
