/*
 * Starts the gateway with the ports and app folder from the command line, or their defaults, and
 * then lists the sample accounts for logging in.
 */
import { parseArgs } from 'node:util';
import { PEOPLE, ROLES, SCHOOLS } from './sample.ts';
import { startGateway } from './server.ts';

const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '8100' },
    'pages-port': { type: 'string', default: '8101' },
    app: { type: 'string', default: 'dist/app' },
  },
});

const { url } = await startGateway({
  port: Number(values.port),
  pagesPort: Number(values['pages-port']),
  app: values.app,
  log: (line) => console.log(line),
});

console.log(`
校园Quillon 已启动：${url}

可用以下账号登录（验证码登录时，验证码显示在这里）：
`);
for (const { name, phone, password, active, station, memberships } of PEOPLE) {
  // People without a password are left out of the list.
  if (!password) continue;
  const roles = memberships.map(
    ({ school, role }) => `${SCHOOLS.find(({ id }) => id === school)?.name}${ROLES[role].label}`,
  );
  // For a `station`, the number of schools replaces the list of roles.
  const who = station ? `管辖${memberships.length}所学校的${ROLES.police.label}` : roles.join('、');
  console.log(`  ${phone}  ${active === false ? '只能用验证码' : `密码 ${password}`}  ${name}，${who}`);
}
console.log('\n按 Ctrl+C 停止\n');
