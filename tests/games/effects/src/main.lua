-- Shows particle effects and tile maps on several pages. The next page appears after a tap, or after four seconds.
-- Dragging draws a trail.

local TOUCH_BEGAN, TOUCH_ENDED = 40, 42   -- event types for registerScriptHandler

local director = cc.Director:getInstance()
director:setProjection(0)   -- orthographic, so that a pixel of a tile covers exactly one pixel of the window
local page

local function put(parent, node, x, y)
    parent:addChild(node)
    node:setPosition(x, y)
    return node
end

local function note(text, x, y, size) return put(page, cc.Label:createWithSystemFont(text, 'Sans', size or 15), x, y) end

--- Calls `update` in every frame with the seconds since the page was opened.
local function animate(update)
    local time = 0
    page:scheduleUpdateWithPriorityLua(function(seconds)
        time = time + seconds
        update(time)
    end, 0)
end

local pages = {}

pages['Presets'] = function()
    local presets = {   -- name, position in the cell, scale, and the seconds that are simulated in advance
        {'Fire', 0, -55, 0.5, 4}, {'Smoke', 0, -50, 0.5, 5}, {'Sun', 0, 0, 0.9, 2}, {'Galaxy', 0, 0, 0.55, 6},
        {'Flower', 0, 0, 0.8, 6}, {'Spiral', 0, 5, 0.5, 12}, {'Explosion', 0, 0, 0.25, 0}, {'Meteor', 60, -40, 0.35, 4},
        {'Fireworks', 0, -40, 0.45, 5}, {'Rain', 0, 75, 0.9, 5}, {'Snow', 0, 75, 0.6, 16},
    }
    for i, preset in ipairs(presets) do
        local name, x, y, scale, seconds = unpack(preset)
        local column, row = (i - 1) % 4, math.floor((i - 1) / 4)
        local middle, height = 240 * column + (row == 2 and 240 or 120), 540 - 200 * row
        note(name, middle, height - 85)
        local system = cc['Particle' .. name]:create()
        system:setPositionType(2)   -- the particles move together with the system
        system:setAccumulateTime(seconds)
        if name == 'Snow' or name == 'Rain' then system:setPosVar {x = 80 / scale, y = 0} end
        if name == 'Rain' then   -- the drops end at the bottom of the cell
            system:setLife(1.1)
            system:setEmissionRate(120)
        end
        put(page, system, middle + x, height + y):setScale(scale)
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

--- Scrolls the map around `middle`, by up to `width` and `height` in each direction.
local function scroll(map, middle, width, height)
    animate(function(time)
        local x, y = middle.x + width * math.sin(time / 2), middle.y + height * math.sin(time / 3)
        map:setPosition(math.floor(480 - x), math.floor(320 - y))
    end)
end

local function showMap(file, width, height)
    local map = put(page, cc.TMXTiledMap:create(file), 0, 0)
    local layer = map:getChildren()[1]
    local size = layer:getLayerSize()
    scroll(map, layer:getPositionAt {x = size.width / 2, y = size.height / 2}, width, height)
    return map
end

pages['Orthogonal: csv, base64 with zlib'] = function()
    local plants = showMap('meadow.tmx', 500, 300):getLayer 'plants'
    local size = plants:getLayerSize()
    for y = 0, size.height - 1 do
        for x = 0, size.width - 1 do
            local cell = {x = x, y = y}
            if plants:getTileGIDAt(cell) == 14 then   -- mushrooms
                local jump = cc.JumpBy:create(1, {x = 0, y = 0}, 20, 2)
                plants:getTileAt(cell):runAction(cc.RepeatForever:create(jump))
            end
        end
    end
end

pages['Isometric: base64, and with gzip'] = function() showMap('island.tmx', 300, 150) end

pages['Hexagonal: XML'] = function() showMap('tribes.tmx', 160, 90) end

pages['A picture as a map: TGA'] = function()
    local map = put(page, cc.TileMapAtlas:create('meadow.png', 'oasis.tga', 32, 32), 0, 0)
    local size = map:getContentSize()
    scroll(map, {x = size.width / 2, y = size.height / 2}, size.width / 2 - 480, size.height / 2 - 320)
end

local names = {
    'Presets', 'Effects from files', 'Orthogonal: csv, base64 with zlib', 'Isometric: base64, and with gzip',
    'Hexagonal: XML', 'A picture as a map: TGA',
}
local current = 0
local start   -- position at which the current touch began, otherwise nil

local function turn()
    current = current % #names + 1
    local scene = cc.Scene:create()
    page = put(scene, cc.LayerColor:create {r = 16, g = 18, b = 28, a = 255}, 0, 0)
    pages[names[current]]()
    put(page, cc.LayerColor:create({r = 0, g = 0, b = 0, a = 110}, 960, 30), 0, 0)
    note(('%s  %d/%d'):format(names[current], current, #names), 480, 15, 16)
    put(scene, cc.TouchTrailLayer:create('blade.png', 60, 9), 0, 0)

    local listener = cc.EventListenerTouchOneByOne:create()
    listener:registerScriptHandler(function(touch)
        start = touch:getLocation()
        return true
    end, TOUCH_BEGAN)
    listener:registerScriptHandler(function(touch)
        local position = touch:getLocation()
        local isTap = math.abs(position.x - start.x) + math.abs(position.y - start.y) < 10
        start = nil
        if isTap then turn() end
    end, TOUCH_ENDED)
    page:getEventDispatcher():addEventListenerWithSceneGraphPriority(listener, page)
    if director:getRunningScene() then director:replaceScene(scene) else director:runWithScene(scene) end
end

turn()
director:getScheduler():scheduleScriptFunc(function()
    if not start then turn() end
end, 4, false)
