-- Labels in scripts.

local fonts = {}
for _, path in ipairs(cc.FileUtils:getInstance():getSearchPaths()) do fonts[#fonts + 1] = path end
cc.FileUtils:getInstance():setSearchPaths {fonts[1] .. '../../games/text/res/fonts/'}
local file, pictures = 'MicroHei.ttf', 'gold.fnt'
local function nothing(...) return select('#', ...) == 0 end
local red = {r = 255, g = 0, b = 0, a = 255}

-- The same function creates labels with a font file or a system font.
local label = cc.Label:create('text', file, 20)
assert(label:getTTFConfig().fontFilePath == file and label:getHorizontalAlignment() == 0)
assert(cc.Label:create('text', 'Sans', 20, nil, 1, 2):getSystemFontName() == 'Sans')
assert(cc.Label:create():getString() == '' and nothing(cc.Label:create 'text'))
assert(cc.Label:createWithTTF('text', 'nowhere.ttf', 20) == nil)

-- A widget replaces a missing font, and logs that once.
stage.takeLog()
local text = ccui.Text:create('text', 'fonts/nowhere.ttf', 20)
text:setFontSize(30)
assert(select(2, stage.takeLog():gsub("fonts/nowhere.ttf can't be used", '')) == 1 and text:getSize().width > 0)
label = cc.Label:createWithTTF({fontFilePath = file, fontSize = 20}, 'text')
assert(label:getTextAlignment() == 1 and label:getStringLength() == 4 and label:getFontAtlas() == nil)

-- A configuration can be read and set again.
local config = label:getTTFConfig()
assert(config.fontSize == 20 and config.glyphs == 0 and config.outlineSize == 0 and not config.distanceFieldEnabled)
config.fontSize = 30
local height = label:getContentSize().height
assert(label:setTTFConfig(config) and label:getContentSize().height > height * 1.4)

-- Width and height can be set separately.
label:setDimensions(50, 30)
label:setWidth(100)
label:setHeight(10)
label:setVerticalAlignment(2)
local size = label:getDimensions()
assert(size.width == 100 and size.height == 10 and label:getTextAlignment() == 1)

-- A character map comes from a list, a file or a texture.
local digits = cc.Director:getInstance():getTextureCache():addImage 'digits.png'
for _, arguments in ipairs {{'digits.plist'}, {'digits.png', 24, 36, 46}, {digits, 24, 36, 46}} do
    local map = cc.Label:createWithCharMap(unpack(arguments))
    map:setString '12'
    assert(map:getContentSize().width == 48)
end
assert(nothing(cc.Label:createWithCharMap({}, 1, 1, 1)))
assert(cc.LabelAtlas:_create('123', 'digits.plist'):getContentSize().width == 72)
assert(nothing(cc.LabelAtlas:_create('1', 'digits.png', 24)))

-- Letters can be moved about.
label = cc.Label:createWithBMFont(pictures, 'abc')
cc.Director:getInstance():getRunningScene():addChild(label)
label:getLetter(1):setPositionY(100)
assert(label:getLetter(3) == nil and tolua.type(label:getLetter(2)) == 'cc.Sprite')
label:enableShadow(red, {width = 1, height = 1}, 2)
label:enableOutline(red)
stage.step()

-- The older labels.
local old = cc.LabelTTF:create('text', 'Sans', 20)
assert(old:getHorizontalAlignment() == 1)
old = cc.LabelTTF:new()
assert(old:initWithString('text', 'Sans', 20) and old:getHorizontalAlignment() == 0)
old:setTextDefinition {fontName = 'Sans', fontSize = 12, fontFillColor = red, strokeEnabled = true, strokeSize = 1.5}
local definition = old:getTextDefinition()
assert(definition.fontSize == 12 and definition.fontFillColor.r == 255 and definition.strokeSize == 1.5)
old:setBlendFunc {src = 1, dst = 1}
assert(old:getBlendFunc().dst == 1 and nothing(old:enableShadow({}, 1)))
assert(cc.LabelBMFont:create('text', pictures):getFntFile() == pictures and cc.LabelBMFont:create('x', 'y') == nil)

-- The layout of a text is updated while it is drawn. Handlers that run then may do anything, also to the parents.
local scene = cc.Director:getInstance():getRunningScene()
local function inDialog(node)
    local dialog = cc.Node:create()
    dialog:addChild(node)
    dialog:addChild(cc.Node:create())
    scene:addChild(dialog)
    return dialog
end

for _, mischief in ipairs {
    function(_, dialog) dialog:removeFromParent() end,
    function(label) label:removeFromParent() end,
    function(label) label:setCCBFontSize(77) end,
    function(label) label:setString ''; label:updateContent() end,
    function(label) label:setString 'longer again'; label:getLetter(5) end,
} do
    local label, heard = cc.Label:createWithTTF('abcdef', file, 23), 0
    local dialog = inDialog(label)
    for i = 0, 5 do label:getLetter(i) end
    label:getLetter(3):registerScriptHandler(function(event)
        if event == 'exit' then heard = heard + 1; mischief(label, dialog) end
    end)
    stage.step()
    label:setString 'ab'
    stage.step()
    stage.step()
    assert(heard == 1)
end

for _, mischief in ipairs {
    function(_, dialog) dialog:removeFromParent() end,
    function(rich) rich:removeFromParent() end,
    function(rich) rich:removeElement(0); rich:formatText() end,
} do
    local rich, node, heard = ccui.RichText:create(), cc.Node:create(), 0
    local dialog = inDialog(rich)
    node:registerScriptHandler(function(event)
        if event == 'enter' then heard = heard + 1; mischief(rich, dialog) end
    end)
    rich:pushBackElement(ccui.RichElementCustomNode:create(0, red, 255, node))
    rich:pushBackElement(ccui.RichElementText:create(1, red, 255, 'text', file, 20))
    stage.step()
    stage.step()
    assert(heard == 1)
end
