import { expect, it, vi } from 'vitest';
import { environment } from '@env/environment';
import { useDemoServer, useLiveServers } from './demo-server';

it.each([
  ['http:', 'http://demo.example:8081/fleettracking', 'ws://demo.example:8091'],
  ['https:', 'https://demo.example:8081/fleettracking', 'wss://demo.example:8091'],
  ['capacitor:', 'https://demo.example:8081/fleettracking', 'wss://demo.example:8091'],
])('a page loaded with %s uses URLs of the demo server that the browser allows', (protocol, web, websocket) => {
  vi.stubGlobal('location', { protocol });
  environment.host.demo = 'demo.example';
  useDemoServer();
  expect(environment.serverUrl).toMatchObject({ web, websocket });
  useLiveServers();
  environment.host.demo = '';
  vi.unstubAllGlobals();
});
