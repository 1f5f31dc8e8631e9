-- A script can add commands to the console.

local socket = require 'socket.core'
local free = socket.tcp()
free:bind('127.0.0.1', 0)
local _, port = free:getsockname()
free:close()

local console = cc.Director:getInstance():getConsole()
assert(console:listenOnTCP(tonumber(port)))
console:addCommand({name = 'greet', help = 'says hello'}, function(client, names)
    console:send(client, 'hello ' .. names .. '\n')
end)
local client = socket.tcp()
assert(client:connect('127.0.0.1', port))
client:settimeout(0.001)
client:send 'greet you there\n'
local answer, _, begun
for _ = 1, 5000 do
    stage.step()
    answer, _, begun = client:receive('*l', begun)
    if answer then break end
end
assert(answer:find 'hello you there$', answer)
client:close()
console:stop()
