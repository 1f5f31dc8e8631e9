-- Counts its runs, and exits with their number without saving the settings itself.
local settings = cc.UserDefault:getInstance()
local times = settings:getIntegerForKey 'started' + 1
settings:setIntegerForKey('started', times)
os.exit(times)
