-- Counts its starts, and ends the process with that number without a flush.
local settings = cc.UserDefault:getInstance()
local times = settings:getIntegerForKey 'started' + 1
settings:setIntegerForKey('started', times)
os.exit(times)
