/*
 * Serves the emergency contact list of a school to members who have the permission to read it. The
 * first group is drawn from the school's own members, and the others are fixed sample data,
 * including a group without contacts.
 */
import { refuse, type Feature } from './router.ts';
import type { Role } from './sample.ts';

/**
 * The order here is the order of the contacts in the school's own group.
 */
const TEAM_ROLES: Role[] = ['dispatcher', 'guard', 'principal'];

const contact = (safetyName: string, safetyNumber: string) => ({ safetyName, safetyNumber });

/** The emergency contacts of a school: its own staff, the police and the hospital. */
export const alarmContacts: Feature = ({ campus }, world) => {
  campus.get('/v1/appapi/alarmgroups/page', ({ member, school }) => {
    if (!world.hasPermission(member, 'econtact.groups:read')) throw refuse(1004, '');
    // Takes the first member of each role. A role that nobody in the school has adds nothing, so a
    // school without a guard gets two contacts.
    const team = TEAM_ROLES.flatMap((role) =>
      world.members.filter((one) => one.domain === school.id && one.role === role).slice(0, 1),
    );
    return {
      data: [
        { groupName: '校内应急小组', children: team.map(({ name, phone }) => contact(name, phone)) },
        {
          groupName: '望江街道派出所',
          children: [contact('郑国栋', '13800000007'), contact('', '0579-82203110')],
        },
        { groupName: '临江区人民医院', children: [contact('急诊值班室', '0579-82204420')] },
        { groupName: '家长志愿者', children: [] },
      ],
    };
  });
};
