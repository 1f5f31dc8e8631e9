-- How the arguments of a call from Lua select a function of the engine.

local function nothing(...) return select('#', ...) == 0 end   -- the call returned no value, not even nil
local node, sprite, other = cc.Node:create(), cc.Sprite:create(), cc.Node:create()

-- The number of arguments selects the overload.
node:addChild(sprite, 3, 7)
assert(sprite:getLocalZOrder() == 3 and sprite:getTag() == 7)
assert(nothing(node:addChild(other, 1, 2, 3)) and nothing(node:getTag(1)) and nothing(cc.Node.create()))
node:setPosition {x = 5}
assert(node:getPositionX() == 5 and node:getPositionY() == 0)
node:setPosition(6, 7)
local x, y = node:getPosition(1, 2)
assert(x == 6 and y == 7)
assert(nothing(node:setPosition(5)))

-- Conversions.
for given, tag in pairs {['7'] = 7, [8.9] = 8, [-8.9] = -8, [1e99] = 2147483647} do
    node:setTag(given)
    assert(node:getTag() == tag)
end
node:setTag(1)
for _, wrong in ipairs {{}, true, 'x', print} do assert(nothing(node:setTag(wrong))) end
assert(nothing(node:setTag(nil)) and node:getTag() == 1)
node:setVisible(nil)
assert(node:isVisible() == false)
node:setVisible(1)
assert(node:isVisible() == false)
node:setOpacity(300)
assert(node:getOpacity() == 44)
node:setColor {r = 1, g = 257}
local color = node:getColor()
assert(color.r == 1 and color.g == 1 and color.b == 0)
node:setPosition(setmetatable({x = '12'}, {__index = {y = 3}}))
assert(node:getPositionX() == 12 and node:getPositionY() == 3)
assert(#node:getNodeToWorldTransform() == 16)

-- An object has a single Lua value, with its most derived class and the fields that scripts have added.
sprite.hits = 1
local found = node:getChildByTag(7)
assert(found == sprite and found.hits == 1 and tolua.type(found) == 'cc.Sprite' and found:getTexture())
assert(node:getChildByTag(99) == nil and not nothing(node:getChildByTag(99)))
function cc.Node:twice() return 2 * self:getTag() end
assert(sprite:twice() == 14 and cc.Sprite.twice == cc.Node.twice)
cc.Node.twice = nil
assert(getmetatable(sprite) == cc.Sprite and tolua.type(cc.Sprite) == 'class cc.Sprite')
assert(cc.Director:getInstance().retain == nil and cc.Director:getInstance():getTextureCache().retain)
assert(tolua.cast(sprite, 'cc.Node') == sprite and tolua.cast(sprite, 'nonsense') == sprite)

-- Scripts can derive their own classes: the object gets a table whose metatable leads to the class.
local Hero = {getTag = function(self) return 'hero ' .. cc.Node.getTag(self) end}
local hero = cc.Node:create()
tolua.setpeer(hero, setmetatable({}, {__index = Hero}))
hero:setTag(2)
hero.lives = 3
assert(hero:getTag() == 'hero 2' and tolua.getpeer(hero).lives == 3)
tolua.setpeer(hero, 5)
assert(hero.lives == 3)

-- nil is valid in functions that begin with "set", but not in others.
sprite:setUserObject(nil)
assert(nothing(node:addChild(nil)) and #node:getChildren() == 1)
node:setAdditionalTransform {a = 2, d = 1}
assert(node:getNodeToParentAffineTransform().a == 2)
node:setAdditionalTransform(nil)
assert(node:getNodeToParentAffineTransform().a == 1)

-- A node that was removed from its parent can become the parent of that node. It never has two parents.
local above, below = cc.Node:create(), cc.Node:create()
above:addChild(below)
stage.takeLog()
below:setParent(above)
cc.Component:create():setOwner(nil)
assert(stage.takeLog() == '')
below:setParent(node)
cc.Component:create():setOwner(node)
assert(below:getParent() == above and stage.takeLog():find 'setParent does nothing.*setOwner does nothing')
below:setParent(nil)
assert(below:getParent() == nil and #above:getChildren() == 0)
below:addChild(above)
above:addChild(below)
assert(above:getParent() == below and below:getParent() == nil)

-- A transition that is added as a child doesn't play, and doesn't disable input.
cc.Director:getInstance():getRunningScene():addChild(cc.TransitionFade:create(1, cc.Scene:create()))
assert(node:getEventDispatcher():isEnabled())
cc.Director:getInstance():getRunningScene():removeAllChildren()

-- Elements of a wrong type are left out of arrays.
local frame = cc.SpriteFrame:createWithTexture(sprite:getTexture(), {width = 1, height = 1})
local animation = cc.Animation:createWithSpriteFrames {frame, 'x', sprite, false, io.stdout, frame}
assert(#animation:getFrames() == 2 and animation:getLoops() == 1 and animation:getDelayPerUnit() == 0)

-- The object before the colon is checked.
for _, wrong in ipairs {1, 'x', {}, frame, io.stdout, newproxy()} do assert(nothing(cc.Node.getTag(wrong))) end
assert(nothing(cc.Node.getTag()) and nothing(cc.Node.getTag(nil)) and cc.Node.getTag(sprite) == 7)
local derived = {}
tolua.inherit(derived, sprite)
assert(cc.Node.getTag(derived) == 7)
other:addChild(node)

-- The Lua value of a destroyed object is empty.
local dead = cc.Sprite:create()
dead.hits = 5
stage.step()
assert(nothing(dead:getTag()) and dead.hits == 5 and nothing(node.getTag(other)))
assert(tolua.cast(dead, 'cc.Sprite') == nil)

-- It is already empty during the destruction, because the object can't be saved any more.
local scene, stencil = cc.Director:getInstance():getRunningScene(), cc.Node:create()
local clip = cc.ClippingNode:create(stencil)
local wasDead
stencil:registerScriptHandler(function(event)
    wasDead = event == 'cleanup' and nothing(clip:getTag())
    scene:addChild(clip)
end)
stage.step()
assert(wasDead and scene:getChildrenCount() == 0)

-- Scripts can release only the references that they own.
local kept = cc.Node:create()
kept:retain()
stage.step()
assert(kept:getReferenceCount() == 1 and kept:autorelease() == kept)
kept:release()
kept:release()
stage.step()
assert(nothing(kept:getTag()))
