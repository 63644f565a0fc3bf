import { spawn } from 'node:child_process';
import { createServer, type AddressInfo } from 'node:net';
import { expect, logIn, test as base } from './fixtures.ts';

async function findFreePort() {
  const server = createServer();
  await new Promise<void>(resolve => server.listen(0, 'localhost', resolve));
  const { port } = server.address() as AddressInfo;
  await new Promise(resolve => server.close(resolve));
  return String(port);
}

const test = base.extend({
  // eslint-disable-next-line no-empty-pattern -- Playwright reads the pattern for what the fixture needs.
  baseURL: async ({}, use) => {
    const env = { ...process.env, PORT: await findFreePort(), DEMO_PORT: await findFreePort() };
    const command = spawn('npm', ['start'], { env, stdio: ['ignore', 'pipe', 'inherit'], detached: true });
    let output = '';
    command.stdout!.on('data', text => (output += text));
    try {
      await expect.poll(() => output, { timeout: 180_000 }).toMatch(/Open the app at|failed/);
      expect(output).not.toContain('failed');
      await use(`http://localhost:${env.PORT}`);
    } finally {
      // `npm start` has launched servers in the same process group. A negative ID stops the whole group.
      const processGroup = -command.pid!;
      process.kill(processGroup);
    }
  },
});

// Compiling the app can take minutes while other tests keep the machine busy.
test.describe.configure({ timeout: 240_000 });

test('`npm start` runs the app for fleet owners, and for parents at an address of its own', async ({
  page,
  baseURL,
}) => {
  await logIn(page);
  await expect(page.getByRole('main')).toBeVisible();
  await page.goto(baseURL!.replace('//', '//parents.'));
  await expect(page.getByLabel('Mobile number')).toBeVisible();
});
