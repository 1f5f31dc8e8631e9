-- Requests, WebSockets and updates, with a local server.

local function nothing(...) return select('#', ...) == 0 end
local function stepUntil(condition)
    local start = os.time()
    while not condition() do
        assert(os.time() - start < 60, 'it never happens')
        stage.step()
    end
end
local function publish(path, status, body, headers)
    return server.publish(path, ('HTTP/1.1 %s\r\n%s\r\n'):format(status, headers or '') .. body)
end

-- ---- HTTP

local request = cc.XMLHttpRequest:new()
assert(request.readyState == 0 and request.status == 0 and request.statusText == '' and request.responseText == '')
assert(request.timeout == 0 and request.withCredentials == true and request.responseType == 0)
request.timeout, request.withCredentials, request.responseType, request.status, request.mine = 2.9, nil, 1, 5, 'own'
assert(request.timeout == 2 and request.withCredentials == false and request.status == 0 and request.mine == 'own')
assert(#request.response == 0 and tolua.type(request) == 'cc.XMLHttpRequest' and nothing(cc.XMLHttpRequest:new(1)))
request:open 'GET'
assert(request.readyState == 0)
request:open('GET', '.json')
assert(request.readyState == 1 and request.responseType == 1)
request:open('GET', 'a.json', false, 'user', 'password')
assert(request.responseType == 4)
stage.step()
assert(request.readyState == nil)   -- destroyed, because it has no owner

--- Sends the request with these arguments, and checks it when its reply has come.
local function exchange(request, check, ...)
    local outcome
    request:registerScriptHandler(function(...)
        assert(select('#', ...) == 1 and ... == '')
        outcome = {pcall(check, request)}
    end)
    request:send(...)
    stepUntil(function() return outcome end)
    assert(unpack(outcome))
    return server.lastRequest()
end
local function opened(method, url)
    local request = cc.XMLHttpRequest:new()
    request:open(method, url)
    return request
end

local found = publish('/found', '200 OK', 'ab\0\255', 'Zoo: 1\r\nAim:2\r\nZoo: 3\r\n')
request = opened('post', found)
for _, header in ipairs {{'B', 1}, {'A', 'x'}, {'B', 2}} do request:setRequestHeader(unpack(header)) end
local sent = exchange(request, function()
    assert(request.readyState == 4 and request.status == 200 and request.statusText == '200 OK\r')
    assert(request.responseText == 'ab' and request.response == 'ab')
    request.responseType = 1
    assert(table.concat(request.response, ' ') == '97 98 0 255' and #request.response == 4)
    assert(request:getAllResponseHeaders() == 'Aim: 2\r\nZoo:  3\r\n' and request:getResponseHeader 'Zoo' == ' 3\r')
    assert(nothing(request:getResponseHeader 'zoo'))
end, 'a\0b')
assert(sent.method == 'POST' and sent.body == 'a\0b' and sent.headers:find 'A: x\r\nB: 1,2\r\n')
assert(request.status == nil)   -- existed until its reply

for _, case in ipairs {{'PUT', 'GET', '', 'body'}, {'Post', 'GET', '', 'body'}, {'POST', 'POST', '5', 5},
    {'POST', 'POST', '', {}}, {'POST', 'POST', '', 'one', 'two'}, {'POST', 'POST', ''}} do
    sent = exchange(opened(case[1], found), type, unpack(case, 4))
    assert(sent.method == case[2] and sent.body == case[3])
end
assert(stage.takeLog():find "sends a GET without a body instead of 'PUT'")

-- A request that is retained can be used again. It doesn't contain results of the earlier use.
request = opened('GET', publish('/moved', '302 Found', '', 'Location: /found\r\n'))
request:retain()
exchange(request, function() assert(request.statusText == '200 OK\r' and request:getResponseHeader 'Location') end)
request:open('GET', publish('/missing', '404 Not Found', 'Sorry'))
exchange(request, function()
    assert(request.status == 0 and request.readyState == 1 and request.statusText == '404 Not')
    assert(request.responseText == '' and request:getAllResponseHeaders() == '')
end)

-- A failure is only logged. Replies come in order, so it has happened when the next reply arrives.
request:open('GET', 'http://127.0.0.1:1/?password=secret')
request:registerScriptHandler(function() request.wasCalled = true end)
request:send()
stage.takeLog()
exchange(cc.XMLHttpRequest:new(), function(unopened) assert(unopened.status == 0) end)
local log = stage.takeLog()
assert(not request.wasCalled and request.readyState == 1 and log:find 'failed' and not log:find 'secret')
request:release()

-- ---- WebSocket

local heard = {}
local function listen(socket)
    heard = {}
    for event, name in pairs {[0] = 'open', 'message', 'close', 'error'} do
        socket:registerScriptHandler(error, event)
        socket:registerScriptHandler(function(value)
            heard[#heard + 1] = name .. ':' .. (type(value) == 'table' and table.concat(value, ',') or value)
        end, event)
    end
    stepUntil(function() return #heard > 0 end)
    return socket
end
local function offer() return server.lastRequest().headers:match 'Protocol: (%C*)' end

local url = server.echoUrl()
local socket = listen(cc.WebSocket:create(url))
assert(socket:getReadyState() == 1 and tolua.type(socket) == 'cc.WebSocket' and offer() == 'default-protocol')
for _, message in ipairs {'abc', '\0\255', 5} do socket:sendString(message) end
socket:sendString(nil)
stepUntil(function() return #heard == 4 end)
socket:close()
socket:close()
assert(table.concat(heard, ' ') == 'open: message:abc message:0,255 message:5 close:' and socket:getReadyState() == 3)
socket:sendString 'too late'
assert(stage.takeLog():find 'sends nothing on a closed socket')

local protocols = CCArray:create()
listen(cc.WebSocket:createByProtocolArray(url, protocols)):close()
assert(offer() == 'default-protocol')
protocols = CCArray:create()
for _, element in ipairs {CCString:create 'a', cc.Node:create(), CCString:create 'b'} do protocols:addObject(element) end
listen(cc.WebSocket:createByProtocolArray(url, protocols)):close()
assert(offer() == 'a,b')
assert(listen(cc.WebSocket:create 'ws://127.0.0.1:1'):getReadyState() == 2 and heard[1] == 'error:')

-- A socket is owned by its Lua value. It closes without an event when that value is collected.
local weak = setmetatable({listen(cc.WebSocket:createByAProtocol(url, 'chat'))}, {__mode = 'v'})
assert(offer() == 'chat')
weak[1].itself = weak[1]
stage.takeLog()
collectgarbage()
stage.steps(2)
assert(weak[1] == nil and #heard == 1 and stage.takeLog():find 'no variable holds it any more')
socket = cc.WebSocket:create(url)
socket:registerScriptHandler(function()
    socket = nil
    collectgarbage()
end, 0)
stepUntil(function() return not socket end)

-- Handlers that refer to their socket keep it alive while it is open, but not longer.
weak[1], weak[2] = cc.WebSocket:create(url), cc.WebSocket:create 'ws://127.0.0.1:1'
for i = 1, 2 do
    local socket = weak[i]
    socket:registerScriptHandler(function() socket:sendString 'hello' end, 0)
    socket:registerScriptHandler(function() socket:close() end, 1)
    socket:registerScriptHandler(function() heard[#heard + 1] = socket:getReadyState() end, i + 1)
end
heard = {}
collectgarbage()
stepUntil(function() return #heard == 2 end)
collectgarbage()
assert(not weak[1] and not weak[2] and heard[1] + heard[2] == 5)
do
    local late = cc.WebSocket:create(url)
    weak[1] = late
    late:close()
    late:registerScriptHandler(function() late:close() end, 2)
end
collectgarbage()
assert(not weak[1])

socket = cc.WebSocket:create ''
assert(cc.WebSocket.getReadyState(nil) == -1 and nothing(cc.WebSocket.close(nil)) and cc.WebSocket:create(nil) == nil)
for name, arguments in pairs {
    create = {url}, createByAProtocol = {cc.WebSocket, url}, createByProtocolArray = {cc.WebSocket, url, {}},
    getReadyState = {socket, 1}, close = {cc.Node:create()}, sendString = {socket, {}},
    registerScriptHandler = {socket, 42, 1}, unregisterScriptHandler = {socket},
} do
    local fits, message = pcall(cc.WebSocket[name], unpack(arguments))
    assert(not fits and message:find("error in function '" .. name .. "'.", 1, true), name)
end

-- ---- updates

local files = cc.FileUtils:getInstance()
local package = server.zipped('downloaded.lua', 'return 42')
local updater = cc.AssetsManager:new(publish('/game.zip', '200 OK', package, 'Content-Length: ' .. #package .. '\r\n'),
    publish('/version', '200 OK', '1.1'), files:getWritablePath() .. 'update')
cc.Director:getInstance():getRunningScene():addChild(updater)
assert(updater:getStoragePath():sub(-7) == 'update/' and updater:getVersion() == '' and updater:checkUpdate())
heard = {}
for kind, name in pairs {[0] = 'progress', 'success', 'error'} do
    updater:setDelegate(error, kind)
    updater:setDelegate(function(...) heard[#heard + 1] = table.concat({name, ...}, ' ') end, kind)
end
updater:setUserObject(cc.Node:create())
updater:update()
stepUntil(function() return heard[#heard] == 'success' end)
assert(heard[#heard - 1] == 'progress 100' and updater:getVersion() == '1.1' and require 'downloaded' == 42)
assert(updater:checkUpdate() == false and heard[#heard] == 'success')
updater:removeFromParent()
stage.step()
assert(heard[#heard] == 'error 2')

updater = cc.AssetsManager:create('http://127.0.0.1:1/no-archive', 'http://127.0.0.1:1/', '', error, error, error)
updater:update()
stage.step()
local problems = stage.takeLog()
assert(problems:find 'setDelegate' and problems:find 'a .zip package' and not problems:find 'fetched' and cc.AssetsManager:new():getStoragePath() == '')
