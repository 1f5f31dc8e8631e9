-- Uses each service once, and exits with 7 after all have responded. Exits with 8 if the previous run has left a
-- report.
local waiting = {bought = true, shared = true}
local report = cc.FileUtils:getInstance():getWritablePath() .. 'oops.cfg'
local status = io.open(report) and 8 or 7

local function done(what)
    waiting[what] = nil
    if next(waiting) then return end
    _wreckwatch.post_script_error('oops', 'the last words')
    os.exit(status)
end

function onVerifyCheck(sn) if sn == _ZuvIzuzo.getSN() then done 'bought' end end
function onNativeCall(name, _, code) if name == 'onWXResponse' and code == '0' then done 'shared' end end

function init()
    _ZuvIzuzo.initStore()
    _ZuvIzuzo.buyTool('coins.100', '', 1, '', 'alice')
    LuaObjcBridge.callStaticMethod('WXScriptAPI', 'initSDK', nil)
    LuaObjcBridge.callStaticMethod('WXScriptAPI', 'shareText', {text = 'hello'})
end
