import { escapeHtml } from '../escape-html.ts';
import { Content, HttpError, type Routes } from '../routes.ts';
import type { World } from '../world.ts';

/** Serves images and documents that the app's settings and other simulated servers link to. */
export function addFileRoutes({ thirdParty }: Routes, world: World) {
  thirdParty.get('/files/sample.pdf', async () => {
    const { jsPDF } = await import('jspdf');
    const pdf = new jsPDF();
    pdf.text('A sample document', 20, 30);
    return new Content('application/pdf', Buffer.from(pdf.output('arraybuffer')));
  });

  thirdParty.get('/files/certificate.svg', () => new Content('image/svg+xml', certificateWatermark));

  thirdParty.get('/files/logo/:companyId', ({ params }) => {
    const companyOrDealer = world.company(params.companyId) ?? world.dealers.findBy('companyId', params.companyId);
    if (!companyOrDealer) throw new HttpError(404);
    return new Content('image/svg+xml', drawLogo(companyOrDealer.name));
  });

  thirdParty.get('/files/documents/:number', async ({ params }) => {
    const document = world.documents.get(`/files/documents/${params.number}`);
    if (!document) throw new HttpError(404);
    return new Content(document.type || 'application/octet-stream', Buffer.from(await document.arrayBuffer()));
  });
}

/** Draws an SVG logo from a company's initial and name, in colours derived from the name. */
function drawLogo(name: string) {
  const hue = [...name].reduce((sum, letter) => sum + letter.charCodeAt(0) * 7, 0) % 360;
  const width = 56 + name.length * 12;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="40" font-family="Noto Sans,Helvetica,Arial,sans-serif">
<rect width="40" height="40" rx="10" fill="hsl(${hue} 45% 40%)"/>
<text x="20" y="28" font-size="22" font-weight="700" fill="#fff" text-anchor="middle">${escapeHtml(name[0])}</text>
<text x="52" y="27" font-size="20" font-weight="600" fill="hsl(${hue} 25% 30%)">${escapeHtml(name)}</text>
</svg>`;
}

/**
 * A frame printed behind certificates. It's stretched to different heights, since some certificates leave room for
 * stamps at the bottom of the page.
 */
const certificateWatermark = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 1000" preserveAspectRatio="none">
<rect x="24" y="24" width="752" height="952" fill="none" stroke="#2458c5" stroke-width="3"/>
<rect x="34" y="34" width="732" height="932" fill="none" stroke="#2458c5"/>
<circle cx="400" cy="620" r="190" fill="none" stroke="#2458c5" stroke-width="30" opacity=".07"/>
</svg>`;
