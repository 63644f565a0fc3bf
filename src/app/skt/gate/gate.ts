/**
 * One of the school's gates. `deviceimei` identifies the device that reads the students' tags there, if there is one.
 */
export interface Gate {
  gateid: string;
  gateName: string;
  location: string;
  description: string;
  deviceimei: string;
}
