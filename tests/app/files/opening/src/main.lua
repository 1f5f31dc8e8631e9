-- Exits with the type and the code of the response in the URL that opens it.
function onNativeCall(name, type, code) if name == 'onWXResponse' then os.exit(type .. code) end end
function init() LuaObjcBridge.callStaticMethod('WXScriptAPI', 'initSDK', nil) end
