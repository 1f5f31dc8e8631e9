function start() end   -- nobody calls it
