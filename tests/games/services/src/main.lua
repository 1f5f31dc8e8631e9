-- Has a button for each function of the store, of sharing and of the crash service. The responses appear at the bottom.
local news

local function say(...) news:setString(table.concat({...}, '  ')) end

function onVerifyCheck(sn) say('onVerifyCheck', sn) end
function onRestoreProduct(id) say('onRestoreProduct', id) end
onNativeCall = say

function __G__TRACKBACK__(message)
    _wreckwatch.post_script_error(message, debug.traceback(message))
    say('reported', message)
end

local function buy(id)
    return {id, function() _ZuvIzuzo.buyTool(id, '', 1, '', 'alice') end}
end

local function share(title, class, method, arguments)
    return {title, function()
        say(class, method)
        LuaObjcBridge.callStaticMethod(class, method, arguments)
    end}
end

local text = {text = 'I made 42 points!', scene_type = 1}
local picture = {filename = 'star.png', comment = 'My star'}
local columns = {
    {title = 'Store', buy 'coins.100', buy 'no.ads', buy 'golden.hat', {'restore', _ZuvIzuzo.restoreProducts}},
    {title = 'Sharing',
        share('text to chat', 'WXScriptAPI', 'shareText', text),
        share('picture to chat', 'WXScriptAPI', 'shareImage', picture),
        share('picture to microblog', 'WBScriptAPI', 'shareImage', picture),
        share('picture to Tessel', 'TLScriptAPI', 'shareImage', picture)},
    {title = 'Reports', {'script error', function() error 'the hero has no hat' end}},
}

local function label(scene, string, size, x, y)
    local label = cc.Label:createWithSystemFont(string, 'Sans', size)
    label:setPosition(x, y)
    label:setColor {r = 255, g = 210, b = 90}
    scene:addChild(label)
    return label
end

function init()
    _ZuvIzuzo.initStore()
    _wreckwatch.set_user_name 'alice'
    for _, class in ipairs {'WXScriptAPI', 'WBScriptAPI', 'TLScriptAPI'} do
        LuaObjcBridge.callStaticMethod(class, 'initSDK', nil)
    end

    local scene, menu = cc.Scene:create(), cc.Menu:create()
    menu:setPosition(0, 0)
    scene:addChild(menu)
    for i, column in ipairs(columns) do
        local x = 320 * i - 160
        label(scene, column.title, 36, x, 570)
        for row, button in ipairs(column) do
            local item = cc.MenuItemLabel:create(cc.Label:createWithSystemFont(button[1], 'Sans', 28))
            item:setPosition(x, 560 - 80 * row)
            item:registerScriptTapHandler(button[2])
            menu:addChild(item)
        end
    end
    news = label(scene, 'Tap something', 24, 480, 90)
    cc.Director:getInstance():runWithScene(scene)
end
