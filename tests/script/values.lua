-- Values are the same after they were passed to the engine and back.

local frame = cc.AnimationFrame:create(cc.SpriteFrame:createWithTexture(cc.Sprite:create():getTexture(), {}), 1, {
    text = 'x', number = 1.5, flag = true, list = {'a', {b = 'c'}, print, 2}, [7] = 'seven', f = print,
})
local info = frame:getUserInfo()
assert(info.text == 'x' and info.number == '1.5' and info.flag == true and info['7'] == 'seven' and info.f == nil)
assert(#info.list == 3 and info.list[2].b == 'c' and info.list[3] == '2')

-- A table that contains itself is endless, so the call is refused.
local endless = {}
endless.endless = endless
frame:setUserInfo(endless)
assert(frame:getUserInfo().text == 'x')

local matrix = {}
for i = 1, 16 do matrix[i] = i end
local node = cc.Node:create()
node:setNodeToParentTransform(matrix)
assert(table.concat(node:getNodeToParentTransform(), ' ') == table.concat(matrix, ' '))
node:setNodeToParentTransform(nil)   -- missing elements come from the identity matrix
assert(table.concat(node:getNodeToParentTransform()) == '1000010000100001')

-- Strings may contain any byte.
node:setTag '3'
local component = cc.Component:create()
component:setName 'a\0b'
assert(component:getName() == 'a\0b')
component:setName(12)
assert(component:getName() == '12')
component:setName(nil)
assert(component:getName() == '')

local settings = cc.UserDefault:getInstance()
assert(settings:getIntegerForKey 'missing' == 0 and settings:getStringForKey('missing', 'x') == 'x')
assert(select('#', settings:getIntegerForKey('missing', {})) == 0)
for _, coins in ipairs {3e9, -3e9, 2^53} do
    settings:setIntegerForKey('coins', coins)
    assert(settings:getIntegerForKey 'coins' == coins and settings:getIntegerForKey('missing', coins) == coins)
end
