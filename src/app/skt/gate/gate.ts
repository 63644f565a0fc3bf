/** A gate of the school, with the device that reads the students' tags there. */
export interface Gate {
  gateid: string;
  gateName: string;
  location: string;
  description: string;
  deviceimei: string;
}
