-- Particle effects and tile maps, a page each. A tap turns the page, and so do four seconds; whoever drags a finger or
-- the mouse draws a trail.

local TOUCH_BEGAN, TOUCH_ENDED = 40, 42   -- what a listener can handle

local director = cc.Director:getInstance()
director:setProjection(0)   -- flat: a pixel of a tile is a pixel of the window
local page

local function put(parent, node, x, y)
    parent:addChild(node)
    node:setPosition(x, y)
    return node
end

local function note(text, x, y, size) return put(page, cc.Label:createWithSystemFont(text, 'Sans', size or 15), x, y) end

--- Calls it in every frame with the seconds since the page was turned.
local function animate(update)
    local time = 0
    page:scheduleUpdateWithPriorityLua(function(seconds)
        time = time + seconds
        update(time)
    end, 0)
end

local pages = {}

pages['Presets'] = function()
    local presets = {
        'Fire', 'Fireworks', 'Sun', 'Galaxy', 'Flower', 'Meteor', 'Spiral', 'Explosion', 'Smoke', 'Snow', 'Rain',
    }
    for i, name in ipairs(presets) do
        local column, row = (i - 1) % 4, math.floor((i - 1) / 4)
        local x, y = 240 * column + 120, 535 - 200 * row
        note(name, x, y - 85)
        local system = cc['Particle' .. name]:create()
        system:setPositionType(2)   -- the particles go with it
        if name ~= 'Explosion' then system:setAccumulateTime(4) end   -- the others have been there for a while
        if name == 'Fire' or name == 'Smoke' then y = y - 50 end
        if name == 'Snow' or name == 'Rain' then
            system:setPosVar {x = 180, y = 0}
            y = y + 80
        end
        put(page, system, x, y):setScale(0.5)
    end
end

pages['Effects from files'] = function()
    put(page, cc.LayerGradient:create({r = 20, g = 24, b = 60, a = 255}, {r = 70, g = 60, b = 90, a = 255}), 0, 0)
    local function effect(name, x, y)
        note(name, x, name == 'comet' and 600 or 50)
        local system = put(page, cc.ParticleSystemQuad:create(name .. '.plist'), x, y)
        system:setAccumulateTime(5)
        return system
    end
    effect('campfire', 130, 110)
    effect('leaves', 370, 420)
    effect('portal', 620, 260)
    effect('bubbles', 850, 90)
    local comet = effect('comet', 480, 520)
    animate(function(time)
        local angle = time * 1.5
        comet:setPosition(480 + 380 * math.cos(angle), 520 + 50 * math.sin(2 * angle))
    end)
end

--- Scrolls over the map, so far to each side of its middle.
local function showMap(file, width, height)
    local map = put(page, cc.TMXTiledMap:create(file), 0, 0)
    local layer = map:getChildren()[1]
    local size = layer:getLayerSize()
    local middle = layer:getPositionAt {x = size.width / 2, y = size.height / 2}
    animate(function(time)
        local x, y = middle.x + width * math.sin(time / 2), middle.y + height * math.sin(time / 3)
        map:setPosition(math.floor(480 - x), math.floor(320 - y))
    end)
    return map
end

pages['Orthogonal: csv, base64 with zlib'] = function()
    local plants = showMap('meadow.tmx', 500, 300):getLayer 'plants'
    local size = plants:getLayerSize()
    for y = 0, size.height - 1 do
        for x = 0, size.width - 1 do
            local place = {x = x, y = y}
            if plants:getTileGIDAt(place) == 14 then   -- mushrooms
                local jump = cc.JumpBy:create(1, {x = 0, y = 0}, 20, 2)
                plants:getTileAt(place):runAction(cc.RepeatForever:create(jump))
            end
        end
    end
end

pages['Isometric: base64, and with gzip'] = function() showMap('island.tmx', 300, 150) end

pages['Hexagonal: XML'] = function() showMap('tribes.tmx', 160, 90) end

local names = {
    'Presets', 'Effects from files', 'Orthogonal: csv, base64 with zlib', 'Isometric: base64, and with gzip',
    'Hexagonal: XML',
}
local current = 0

local function turn()
    current = current % #names + 1
    local scene = cc.Scene:create()
    page = put(scene, cc.LayerColor:create {r = 16, g = 18, b = 28, a = 255}, 0, 0)
    pages[names[current]]()
    put(page, cc.LayerColor:create({r = 0, g = 0, b = 0, a = 110}, 960, 30), 0, 0)
    note(('%s  %d/%d'):format(names[current], current, #names), 480, 15, 16)
    put(scene, cc.TouchTrailLayer:create('blade.png', 60, 9), 0, 0)

    local start
    local listener = cc.EventListenerTouchOneByOne:create()
    listener:registerScriptHandler(function(touch)
        start = touch:getLocation()
        return true
    end, TOUCH_BEGAN)
    listener:registerScriptHandler(function(touch)
        local place = touch:getLocation()
        if math.abs(place.x - start.x) + math.abs(place.y - start.y) < 10 then turn() end
    end, TOUCH_ENDED)
    page:getEventDispatcher():addEventListenerWithSceneGraphPriority(listener, page)
    if director:getRunningScene() then director:replaceScene(scene) else director:runWithScene(scene) end
end

turn()
director:getScheduler():scheduleScriptFunc(turn, 4, false)
