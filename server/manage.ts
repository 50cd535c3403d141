// npm run manage -- admin <username> [on|off]              makes somebody an administrator
// npm run manage -- rule <username> <trigger> [reply]      lets the assistant answer for somebody; without a reply it stops
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { createApp, type App } from './app';
import { failToStart, readSettings, StartError } from './settings';

const [command, username = '', first = '', second = '', ...more] = process.argv.slice(2);
const app = open();
const account = app.people.byUsername(username.replace(/^@/, ''));

if (!account) end(username ? `There is nobody called ${username}.` : 'Name a command and a username.', 1);
else if (command === 'admin') {
  const wish = first.toLowerCase();
  if (!['', 'on', 'off'].includes(wish) || second) {
    end(`Say on or off after ${account.username}, or nothing. Nothing was changed.`, 1);
  } else {
    app.db.run('UPDATE accounts SET is_admin = ? WHERE id = ?', wish !== 'off', account.id);
    end(`${account.username} is ${wish === 'off' ? 'no longer' : 'now'} an administrator.`);
  }
} else if (command === 'rule' && more.length > 0) {
  end('Several words need quotation marks around them. Nothing was changed.', 1);
} else if (command === 'rule' && first) {
  const trigger = first.toLowerCase();
  if (second)
    app.db.run(
      'REPLACE INTO reply_rules (account_id, trigger, reply) VALUES (?, ?, ?)',
      account.id,
      trigger,
      second,
    );
  else app.db.run('DELETE FROM reply_rules WHERE account_id = ? AND trigger = ?', account.id, trigger);
  end(second ? `"${trigger}" is answered for ${account.username}.` : `"${trigger}" is no longer answered.`);
} else end('The commands are: admin <username> [on|off], rule <username> <trigger> [reply].', 1);

function end(sentence: string, code = 0): void {
  console.log(sentence);
  app.close().then(() => process.exit(code), failToStart);
}

function open(): App {
  try {
    const settings = readSettings(process.env);
    // `createApp` would make a new database.
    if (!existsSync(join(settings.data, 'kivo.db'))) {
      throw new StartError(`There is no data of a server in ${settings.data}. KIVO_DATA names its folder.`);
    }
    return createApp(settings);
  } catch (error) {
    return failToStart(error);
  }
}
