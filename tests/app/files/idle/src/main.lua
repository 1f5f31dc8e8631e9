function start() end   -- is never called
