import { Routes } from '@angular/router';

export const ticketsRoutes: Routes = [
  { path: 'ticket', loadComponent: () => import('./ticket/ticket.page').then(m => m.TicketPage) },
  {
    path: 'ticket-conversation',
    loadComponent: () => import('./ticket-conversation/ticket-conversation.page').then(m => m.TicketConversationPage),
  },
];
