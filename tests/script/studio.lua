-- The files of the studio editor in scripts.

cc.FileUtils:getInstance():addSearchPath(cc.FileUtils:getInstance():getSearchPaths()[1] .. '../../games/studio/res')
local function count(...) return select('#', ...) end

-- A layout and its animations

ccs.GUIReader:destroyInstance()
local layouts, animations = ccs.GUIReader:getInstance(), ccs.ActionManagerEx:getInstance()
assert(layouts:getFilePath() == '' and count(layouts:widgetFromJsonFile()) == 0)
assert(layouts:widgetFromJsonFile 'missing.json' == nil)

local root = layouts:widgetFromJsonFile 'ui/newer.json'
cc.Director:getInstance():getRunningScene():addChild(root)
assert(tolua.type(root) == 'ccui.Layout' and layouts:getFilePath():match '/ui/$')
assert(tolua.type(ccui.Helper:seekWidgetByName(root, 'pages')) == 'ccui.PageView')

local landings = 0
local drop = animations:playActionByName('newer.json', 'drop', cc.CallFunc:create(function() landings = landings + 1 end))
assert(drop == animations:getActionByName('newer.json', 'drop') and drop:getName() == 'drop' and drop:isPlaying())
stage.takeLog()
assert(animations:playActionByName('newer.json', 'none') == nil and stage.takeLog():find 'studio.lua:%d+: .* none')
drop:setUnitTime(0.002)
drop:play()
stage.steps(8)
assert(landings == 1 and ccui.Helper:seekWidgetByName(root, 'star'):getPositionY() == 90)
drop:play(5)
assert(not drop:isPlaying())
drop:play(nil)
stage.steps(8)
assert(landings == 1)

animations:playActionByName('newer.json', 'drop', cc.CallFunc:create(function()
    root:removeFromParent()
    animations:releaseActionsByJsonName 'newer.json'
end))
stage.steps(8)
assert(drop:getName() == nil and animations:getActionByName('newer.json', 'roll') == nil)

-- A scene, its triggers and its components

local scenes, triggers = ccs.SceneReader:getInstance()
assert(scenes:getNodeByTag(1) == nil and count(scenes:createNodeWithSceneFile('scene/meadow.json', 'x')) == 0)
function __onParseConfig(type, text) triggers = type .. text end
scenes:setTarget(error)
assert(scenes:createNodeWithSceneFile 'scene/meadow.json' == scenes:getNodeByTag(1))
assert(triggers == '1[{"id":1,"events":[{"id":100}],"actions":[{"classname":"Spin","tag":3}]}]')

local facts = scenes:getNodeByTag(3):getComponent 'facts'
assert(facts:getString 'name' == 'Stella' and facts:getFloat('speed', 1) == 3.5 and facts:getBool 'brave')
assert(facts:getInt('missing', 7) == 7 and facts:getInt('plan', 7) == 0 and facts:getString('lives', 'x') == 'x')
facts:setInt('speed', 4)
assert(facts:getFloat 'speed' == 4 and facts:getInt 'speed' == 4 and facts:getString 'speed' == '4')
assert(not facts:parse 'missing.json' and facts:getInt 'lives' == 0)

function __onParseConfig() ccs.SceneReader:destroyInstance() end
assert(scenes:createNodeWithSceneFile('scene/meadow.json', 1):getChildByTag(3):getTextureRect().width == 64)
assert(scenes:getAttachComponentType() == nil and ccs.SceneReader:getInstance():getNodeByTag(1) == nil)
__onParseConfig = nil

local owner, shown = cc.Node:create(), cc.Node:create()
owner:addComponent(ccs.ComRender:create(shown, 'look'))
assert(shown:getParent() == owner and count(ccs.ComRender:create(shown)) == 0)
local other = cc.Node:create()
owner:getComponent('look'):setNode(other)
assert(other:getParent() == owner and owner:getChildrenCount() == 1)
assert(owner:addComponent(ccs.ComRender:create(nil, 'nothing')) and owner:getChildrenCount() == 1)
assert(tolua.type(ccs.ComAudio:createInstance()) == 'ccs.ComAudio')
