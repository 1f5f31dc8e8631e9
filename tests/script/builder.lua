-- Scenes of the builder editor: loading, events and timelines.

local files = cc.FileUtils:getInstance()
local tests = files:getSearchPaths()[1] .. '../../'
for _, game in ipairs {'builder', 'scene', 'widgets', 'text'} do files:addSearchPath(tests .. 'games/' .. game .. '/res') end
local scene = cc.Director:getInstance():getRunningScene()
local function nothing(...) return select('#', ...) == 0 end

-- A scene plays, calls functions at its keyframes, and reacts to touches.
stage.takeLog()
local heard = {}
local function hear(name)
    return function(_, ...) heard[#heard + 1], heard.arguments = name, {...} end
end
local owner = {onAgain = hear 'again'}
local aquarium = {onReady = hear 'ready', onFeed = hear 'feed', onBite = hear 'bite'}
local root = dofile 'games/builder/src/connect.lua'('aquarium', owner, {Aquarium = aquarium})
local timelines = aquarium.timelines
scene:addChild(root)
assert(stage.takeLog() == '' and timelines:getRootNode() == root and timelines:getRunningSequenceName() == 'arrive')
assert(tolua.type(aquarium.score) == 'cc.Label' and tolua.type(owner.shell) == 'cc.MenuItemImage')
stage.steps(75)
assert(heard[1] == 'ready' and timelines:getLastCompletedSequenceName() == 'arrive')
assert(timelines:getRunningSequenceName() == 'idle' and math.abs(aquarium.hero:getPositionX() - 240) < 0.01)

aquarium.button:setEnabled(true)
stage.touchBegan(aquarium.button:getPosition())
assert(#heard == 1)
stage.touchEnded(aquarium.button:getPosition())
assert(heard[2] == 'feed' and heard.arguments[1] == aquarium.button and heard.arguments[2] == 32)
stage.tap(owner.shell:getPosition())
assert(heard[3] == 'again' and heard.arguments[1] == -1 and heard.arguments[2] == owner.shell)
owner.onAgain = nil
stage.tap(owner.shell:getPosition())
assert(stage.takeLog():find 'onAgain')

assert(timelines:getSequenceId 'feed' == 2 and timelines:getSequenceId 'x' == -1)
assert(timelines:getSequenceDuration 'idle' == 2 and timelines:getSequenceDuration 'x' == 0)
assert(#timelines:getSequences() == 0 and timelines:getContainerSize(nil).width == 480)

-- A script may change the base values of a timeline, and remove its nodes, also in a keyframe callback.
timelines:setBaseValue(90, aquarium.hero, 'rotation')
timelines:runAnimationsForSequenceNamed 'idle'
assert(aquarium.hero:getRotation() == 90)
timelines:retain()
aquarium.onBite = function() root:removeFromParent() end
timelines:runAnimationsForSequenceNamedWithSpeed('feed', 10)
stage.steps(20)
assert(#heard == 3 and root:getTag() == nil and timelines:getRootNode() == nil)
timelines:runAnimationsForSequenceNamed 'idle'
timelines:release()
assert(aquarium.hero:getTag() == nil)

-- Different functions to read a file.
local proxy = cc.CCBProxy:create()
local reader = proxy:createCCBReader()
local fishes = {
    reader:load 'fish.ccbi', reader:load('fish', nil), reader:load('fish', 'no object'), cc.CCBReader:new(reader):load 'fish',
    proxy:readCCBFromFile('fish', reader), proxy:readCCBFromFile('fish', reader, false),
    (reader:load('fish', proxy, {width = 7, height = 8})),
}
for i = 1, 7 do scene:addChild(assert(fishes[i], i)) end
assert(reader:getActionManager():getRootContainerSize().width == 7)
assert(nothing(reader:load()) and nothing(reader:load {}) and nothing(reader:load('fish', nil, 3)))
assert(reader:load 'nowhere' == nil and proxy:readCCBFromFile('fish', nil) == nil and proxy:readCCBFromFile(nil, reader) == nil)
assert(cc.CCBReader:new():load 'fish' == nil and cc.CCBReader:new(nil, nil):load 'fish' == nil)
assert(reader:readUTF8() == '' and reader:readSoundKeyframesForSeq(nil) == false)

for name, node in pairs {
    ['cc.LayerGradient'] = cc.LayerGradient:create(), ['cc.LayerColor'] = cc.LayerColor:create(),
    ['cc.Layer'] = cc.ScrollView:create(), ['cc.MenuItemImage'] = cc.MenuItemImage:create(),
    ['cc.ControlButton'] = cc.ControlButton:create(), ['No Support'] = cc.Node:create(),
} do
    assert(proxy:getNodeTypeName(node) == name, name)
end
assert(proxy:getNodeTypeName(nil) == nil)

local button, events = cc.ControlButton:create(), {}
proxy:setCallback(button, function(_, event) events[#events + 1] = event end)   -- the default event is a touch
button:sendActionsForControlEvents(32)
button:sendActionsForControlEvents(1)
assert(#events == 1 and events[1] == 1)
