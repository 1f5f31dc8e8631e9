-- Buys only in its first run, and exits with 1 when it is notified of the purchase. A later run that is notified of it
-- exits with 2.
local mark = cc.FileUtils:getInstance():getWritablePath() .. 'bought'
local isFirst = not io.open(mark)

function onVerifyCheck()
    if isFirst then os.exit(1) end
    cc.Director:getInstance():getScheduler():scheduleScriptFunc(function() os.exit(2) end, 0, false)
end

function init()
    _ZuvIzuzo.initStore()
    if isFirst then _ZuvIzuzo.buyTool('coins', '', 1, '', 'alice') end
    io.open(mark, 'w'):close()
end
