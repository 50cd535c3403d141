// Loaded into an npm that installs the packages: it ends at once on Ctrl-C, and with the program that runs it.
// By itself it would first finish what it is at and then undo all, which takes a minute.
const parent = process.ppid;
const end = () => process.kill(process.pid, 'SIGKILL');
process.on('SIGINT', end);
setInterval(() => process.ppid !== parent && end(), 200).unref();
