import type { World } from '../world.ts';

/**
 * If the app rendered this as raw HTML, it would violate the content security policy and the browser tests would fail.
 */
const markup = ' <img src=x onerror=alert(1)>';

/** Adds HTML to names and notes throughout the demo data. The app must show it as plain text. */
export function addMarkup({ companies, dealers, devices, school, spareParts, trips, vehicles }: World) {
  dealers.findBy('id', 'quay')!.name += markup;
  companies.findBy('id', 'ridge')!.name += markup;
  vehicles.find(({ record }) => record.plateNo === 'Generator')!.record.plateNo += markup;
  school.students.find(({ studentName1 }) => studentName1 === 'Tara')!.studentName1 += markup;
  school.dates.find(({ reason }) => reason === 'Harvest festival')!.reason += markup;
  spareParts.find(({ item }) => item.description === 'Coolant')!.item.description += markup;
  for (const { end } of trips) if (end.place === 'Quarry') end.place += markup;
  for (const { comments } of devices)
    for (const comment of comments) if (comment.text === 'Wrong box') comment.text += markup;
}
