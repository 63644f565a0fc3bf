import { expect, it } from 'vitest';
import { htmlToText } from './html-to-text';

it.each([
  ['Vehicle <b>KA01</b> is taken.<br/>Please choose <i>another</i>', 'Vehicle KA01 is taken.\nPlease choose another'],
  ['<ul>\n  <li>No SIM</li>\n  <li>No IMEI</li>\n</ul>', 'No SIM\nNo IMEI'],
  ['Less than 5 &amp; more than 2<img src=x onerror=alert(1)>', 'Less than 5 & more than 2'],
  ['<style>p > b { color: red }</style><p title="5 > 4" onclick="alert()">Yes</p>', 'Yes'],
  ['Weight < 5 t, R&D', 'Weight < 5 t, R&D'],
  ['Temp <min and >max\nSet <limit> first, a <b or c> d', 'Temp <min and >max\nSet <limit> first, a <b or c> d'],
])('converts %s to plain text', (html, text) => {
  expect(htmlToText(html)).toBe(text);
});
