-- Shows all kinds of nodes on one screen. Only the menus react to taps.

local director = cc.Director:getInstance()
local frames = cc.SpriteFrameCache:getInstance()
frames:addSpriteFrames 'sea.plist'

local font = 'Sans'
local white = {r = 255, g = 255, b = 255, a = 255}
local sand = {r = 255, g = 233, b = 138, a = 255}
local coral = {r = 242, g = 96, b = 29, a = 255}
local mint = {r = 95, g = 208, b = 168, a = 255}
local deep = {r = 12, g = 52, b = 84, a = 255}
local ONE = 1   -- GL_ONE, for blending

local function point(x, y) return {x = x, y = y} end

--- Converts a colour to one with components from 0 to 1.
local function float(color, alpha) return {r = color.r / 255, g = color.g / 255, b = color.b / 255, a = alpha or 1} end

local function put(parent, node, x, y, scale)
    parent:addChild(node)
    node:setPosition(x or 0, y or 0)
    if scale then node:setScale(scale) end
    return node
end

local function sprite(name) return cc.Sprite:createWithSpriteFrameName(name .. '.png') end

local function text(words, size, color)
    local label = cc.Label:createWithSystemFont(words, font, size)
    label:setTextColor(color or white)
    return label
end

--- Adds a rectangle whose centre is the origin of its parent.
local function rectangle(parent, width, height, color)
    return put(parent, cc.LayerColor:create(color, width, height), -width / 2, -height / 2)
end

local status = text('Tap a menu', 16, sand)

-- The cells of the screen. Each has a function that fills a node in the middle of the cell. If it returns another
-- function, that is called in every frame with the seconds since the start.

local cells = {}
local function cell(name, fill) cells[#cells + 1] = {name = name, fill = fill} end

cell('Sprites, flipped', function(node)
    for i = 0, 3 do
        local fish = put(node, sprite 'fish1', i % 2 * 72 - 36, 25 - math.floor(i / 2) * 50, 0.7)
        fish:setFlippedX(i % 2 == 1)
        fish:setFlippedY(i > 1)
    end
end)

cell('Frames that lie on their side', function(node)
    put(node, sprite 'button-off', 0, 28)
    put(node, sprite 'weeds', 0, -22, 0.9)
end)

cell('Tint, fade, glow, skew', function(node)
    put(node, sprite 'star', -40, 24, 0.8):setColor(mint)
    put(node, sprite 'star', 0, 24, 0.8):setOpacity(90)
    put(node, sprite 'star', 40, 24, 0.8):setSkewX(20)
    put(node, sprite 'fish1', 0, -24, 0.9)
    put(node, sprite 'glow', -15, -24):setBlendFunc(ONE, ONE)
end)

cell('Batch node', function(node)
    local batch = put(node, cc.SpriteBatchNode:create('sea.png', 150))
    local bubbles = {}
    for i = 1, 150 do bubbles[i] = put(batch, sprite 'bubble', 0, 0, 0.3 + i % 7 * 0.08) end
    put(batch, sprite 'fish1'):setLocalZOrder(1)
    return function(time)
        for i, bubble in ipairs(bubbles) do
            local height = (i * 37 + time * (15 + i % 20)) % 88
            bubble:setPosition(i * 61 % 128 - 64 + 3 * math.sin(time * 2 + i), height - 44)
        end
    end
end)

cell('Animation', function(node)
    local animation = cc.Animation:create()
    for i = 1, 4 do animation:addSpriteFrame(frames:getSpriteFrame('fish' .. i .. '.png')) end
    animation:setDelayPerUnit(0.12)
    local fish = put(node, sprite 'fish1', 0, 0, 1.2)
    fish:runAction(cc.RepeatForever:create(cc.Animate:create(animation)))
end)

cell('Atlas node', function(node)
    local digits = put(node, cc.LabelAtlas:_create('', 'digits.png', 20, 28, ('0'):byte()))
    digits:setAnchorPoint(0.5, 0.5)
    return function(time) digits:setString(('%05d'):format(time * 60)) end
end)

cell('Layers of colour', function(node)
    rectangle(node, 140, 100, deep)
    put(node, cc.LayerColor:create({r = 242, g = 96, b = 29, a = 128}, 60, 60), -65, -15)
    local directions = {point(0, -1), point(1, 0), point(1, 1)}
    for i, direction in ipairs(directions) do
        local gradient = cc.LayerGradient:create(sand, coral, direction)
        gradient:setContentSize(40, 40)
        put(node, gradient, -108 + 44 * i, -45)
    end
    local fading = cc.LayerGradient:create(mint, {r = 95, g = 208, b = 168, a = 0}, point(1, 0))
    fading:setContentSize(84, 36)
    put(node, fading, -20, 5)
end)

cell('Multiplex layer', function(node)
    local layers = {}
    for i, name in ipairs {'star', 'shell-open', 'fish1'} do
        layers[i] = cc.Layer:create()
        put(layers[i], sprite(name), 0, 0, 1.2)
    end
    local multiplex = put(node, cc.LayerMultiplex:create(unpack(layers)))
    local shown = 0
    return function(time)
        local next = math.floor(time) % 3
        if next ~= shown then multiplex:switchTo(next) end
        shown = next
    end
end)

cell('Draw node', function(node)
    local drawing = put(node, cc.DrawNode:create())
    drawing:drawDot(point(-50, 25), 16, float(sand))
    drawing:drawSegment(point(-20, 10), point(20, 40), 5, float(mint))
    drawing:drawTriangle(point(35, 10), point(65, 10), point(50, 42), float(coral))
    local corners = {point(-65, -45), point(-35, -45), point(-25, -20), point(-50, -5), point(-72, -20)}
    drawing:drawPolygon(corners, #corners, float(coral), 2, float(white))
    drawing:drawQuadraticBezier(point(-15, -45), point(5, 20), point(25, -45), 20, float(sand))
    drawing:drawCubicBezier(point(30, -25), point(40, 15), point(60, -75), point(70, -25), 20, float(mint))
end)

cell('Primitives', function(node)
    local function draw(transform)
        local primitives = cc.DrawPrimitives
        kmGLPushMatrix()
        kmGLLoadMatrix(transform)
        primitives.drawColor4B(255, 233, 138, 255)
        primitives.drawRect(point(-70, 5), point(-35, 45))
        primitives.drawSolidRect(point(-64, 11), point(-41, 39), float(coral))
        primitives.drawCircle(point(0, 25), 20, 0, 32, true)
        primitives.drawSolidCircle(point(50, 25), 20, 0, 32, 1, 0.6)
        primitives.drawColor4F(0.4, 0.8, 0.65, 1)
        primitives.drawPoly({point(-70, -45), point(-55, -10), point(-35, -40), point(-50, -25)}, 4, true)
        primitives.drawQuadBezier(point(-25, -45), point(0, 30), point(20, -45), 16)
        primitives.drawCatmullRom({point(25, -40), point(35, -10), point(50, -40), point(68, -10)}, 24)
        primitives.setPointSize(4)
        primitives.drawPoints({point(25, -40), point(35, -10), point(50, -40), point(68, -10)}, 4)
        kmGLPopMatrix()
    end
    put(node, cc.GLNode:create()):registerScriptDrawHandler(draw)
end)

cell('Parallax', function(node)
    local window = cc.ClippingNode:create(rectangle(cc.Node:create(), 140, 100, white))
    rectangle(put(node, window), 140, 100, deep)
    local parallax = put(window, cc.ParallaxNode:create())
    for i, plane in ipairs {{'hills', 0.3, -18}, {'weeds', 1, -20}} do
        local name, speed, y = unpack(plane)
        local strip = cc.Node:create()
        for column = 0, 2 do put(strip, sprite(name), 158 * column, 0) end
        -- The speed also scales the distance of the cell from the left edge of the window.
        local start = node:getPositionX() * (1 - speed)
        parallax:addChild(strip, i, point(speed, 1), point(start, y))
    end
    put(window, sprite 'fish1', 0, 15, 0.6)
    return function(time) parallax:setPositionX(-158 + 158 * math.cos(time * 0.5)) end
end)

cell('Nodes within nodes', function(node)
    local sun = put(node, sprite 'star', 0, 0, 0.8)
    local planet = put(sun, sprite 'shell-open', 36 + 40, 36, 0.5)
    local moon = put(planet, sprite 'bubble', 24 + 30, 24)
    return function(time)
        sun:setRotation(time * 40)
        planet:setRotation(time * 120)
        moon:setScale(1.2 + 0.4 * math.sin(time * 3))
    end
end)

--- Adds the content of a clipping node: a gradient with fish.
local function fillWithWater(clip)
    local water = cc.LayerGradient:create(sand, coral, point(1, -1))
    water:setContentSize(140, 100)
    put(clip, water, -70, -50)
    for i = 0, 5 do put(clip, sprite 'fish1', i % 3 * 48 - 48, 22 - 44 * math.floor(i / 3), 0.5) end
end

cell('Clipping', function(node)
    local clip = put(node, cc.ClippingNode:create(sprite 'star'))
    clip:setAlphaThreshold(0.5)
    clip:getStencil():setScale(1.4)
    fillWithWater(clip)
    return function(time) clip:getStencil():setRotation(time * 30) end
end)

cell('Clipping, inverted', function(node)
    local clip = put(node, cc.ClippingNode:create(sprite 'star'))
    clip:setAlphaThreshold(0.5)
    clip:setInverted(true)
    fillWithWater(clip)
    return function(time) clip:getStencil():setPosition(40 * math.sin(time), 0) end
end)

cell('Clipping in clipping', function(node)
    local circle, bar = cc.DrawNode:create(), cc.DrawNode:create()
    circle:drawDot(point(0, 0), 48, float(white))
    bar:drawSegment(point(-70, 0), point(70, 0), 18, float(white))
    local outer, inner = cc.ClippingNode:create(circle), cc.ClippingNode:create(bar)
    rectangle(outer, 140, 100, deep)
    fillWithWater(inner)
    put(outer, inner)
    put(node, outer)
    return function(time) bar:setRotation(time * 30) end
end)

cell('Clipping by alpha', function(node)
    for i, threshold in ipairs {0.05, 0.4, 0.75} do
        local clip = put(node, cc.ClippingNode:create(sprite 'glow'), -96 + 48 * i, 0)
        clip:setAlphaThreshold(threshold)
        clip:getStencil():setScale(0.66)
        rectangle(clip, 60, 60, i == 2 and mint or sand)
    end
end)

cell('Render texture', function(node)
    local canvas = put(node, cc.RenderTexture:create(140, 100))
    canvas:clear(0.05, 0.2, 0.33, 1)
    local brush = sprite 'star'
    brush:setScale(0.3)
    brush:retain()
    return function(time)
        brush:setPosition(70 + 55 * math.sin(time * 2.2), 50 + 35 * math.sin(time * 3.1))
        brush:setRotation(time * 200)
        canvas:begin()
        brush:visit()
        canvas:endToLua()
    end
end)

cell('Texture of live nodes', function(node)
    local mirror = put(node, cc.RenderTexture:create(140, 50), 0, 25)
    mirror:setAutoDraw(true)
    mirror:setClearFlags(0x4000)   -- GL_COLOR_BUFFER_BIT
    mirror:setClearColor(float(deep))
    local fish = put(mirror, sprite 'fish1', 0, 0, 0.6)
    local reflection = put(node, cc.Sprite:createWithTexture(mirror:getSprite():getTexture()), 0, -25)
    reflection:setOpacity(120)
    return function(time)
        -- The children are drawn at their position in the window, and the texture covers only its lower left corner.
        local origin = mirror:convertToWorldSpace(point(0, 0))
        fish:setPosition(70 - origin.x + 40 * math.sin(time), 25 - origin.y)
        fish:setFlippedX(math.cos(time) > 0)
    end
end)

cell('Progress timers', function(node)
    local timers = {}
    local function timer(name, x, y, scale)
        local timer = put(node, cc.ProgressTimer:create(sprite(name)), x, y, scale)
        timers[#timers + 1] = timer
        return timer
    end
    timer('star', -44, 24, 0.75)
    timer('star', 0, 24, 0.75):setReverseDirection(true)
    timer('star', 44, 24, 0.75):setMidpoint(point(0.2, 0.2))
    for i, middle in ipairs {point(0, 0.5), point(0.5, 0.5), point(0.5, 0), point(0, 0.5)} do
        local x, y = (i - 1) % 2 * 70 - 35, i > 2 and -40 or -14
        local bar = timer('button', x, y, 0.55)
        bar:setType(1)
        bar:setMidpoint(middle)
        bar:setBarChangeRate(i == 3 and point(0, 1) or point(1, 0))
        bar:setReverseDirection(i == 4)
    end
    return function(time)
        for _, timer in ipairs(timers) do timer:setPercentage((time * 25 + 35) % 100) end
    end
end)

cell('Motion streak', function(node)
    local streak = put(node, cc.MotionStreak:create(0.8, 3, 20, sand, 'streak.png'))
    local star = put(node, sprite 'star', 0, 0, 0.4)
    return function(time)
        local x, y = 55 * math.sin(time * 2), 35 * math.sin(time * 4)
        streak:setPosition(x, y)
        star:setPosition(x, y)
    end
end)

--- Adds a menu. The status line shows which item was tapped.
local function menu(node, ...)
    for i, item in ipairs {...} do
        item:registerScriptTapHandler(function(_, sender)
            local state = sender.getSelectedIndex and ', now ' .. sender:getSelectedIndex() or ''
            status:setString('Tapped item ' .. i .. state)
        end)
    end
    return put(node, cc.Menu:create(...))
end

cell('Menu of texts', function(node)
    cc.MenuItemFont:setFontName(font)
    cc.MenuItemFont:setFontSize(20)
    local plain, disabled = cc.MenuItemFont:create 'System font', cc.MenuItemFont:create 'Disabled'
    local label = cc.MenuItemLabel:create(text('Any label', 20, sand))
    local atlas = cc.MenuItemLabel:create(cc.LabelAtlas:_create('2048', 'digits.png', 20, 28, ('0'):byte()))
    disabled:setEnabled(false)
    menu(node, plain, label, disabled, atlas):alignItemsVerticallyWithPadding(0)
end)

cell('Menu of pictures', function(node)
    local function item(...)
        local images = {}
        for i, name in ipairs {...} do images[i] = sprite(name) end
        local item = cc.MenuItemSprite:create(unpack(images))
        put(item, text('Play', 18, white), 52, 24)
        item:setScale(0.8)
        return item
    end
    local normal = item('button', 'button-pressed', 'button-off')
    local pressed = item('button', 'button-pressed', 'button-off')
    local disabled = item('button', 'button-pressed', 'button-off')
    menu(node, normal, pressed, disabled):alignItemsVerticallyWithPadding(-2)
    pressed:selected()
    disabled:setEnabled(false)
end)

cell('Menu of toggles', function(node)
    local function toggle()
        local open, shut = cc.MenuItemImage:create(), cc.MenuItemImage:create()
        open:setNormalSpriteFrame(frames:getSpriteFrame 'shell-open.png')
        shut:setNormalSpriteFrame(frames:getSpriteFrame 'shell-shut.png')
        return cc.MenuItemToggle:create(open, shut)
    end
    local first, second = toggle(), toggle()
    second:setSelectedIndex(1)
    menu(node, first, second):alignItemsHorizontallyWithPadding(20)
end)

cell('Menu in rows', function(node)
    local items = {}
    for i = 1, 5 do items[i] = cc.MenuItemSprite:create(sprite 'shell-open', sprite 'shell-shut') end
    local window = put(node, cc.Node:create())
    window:setScaleX(0.2)   -- each row is as wide as the window
    menu(window, unpack(items)):alignItemsInColumns(3, 2)
    for _, item in ipairs(items) do item:setScaleX(5) end
end)

-- ---- the scene with all cells

local scene = cc.Scene:create()
put(scene, cc.LayerGradient:create({r = 30, g = 120, b = 160, a = 255}, {r = 10, g = 44, b = 80, a = 255}, point(0, -1)))
put(scene, text('Scene graph', 22), 80, 620)
put(scene, status, 480, 620)

local updates = {}
for i, cell in ipairs(cells) do
    local column, row = (i - 1) % 6, math.floor((i - 1) / 6)
    local node = put(scene, cc.Node:create(), 160 * column + 80, 532 - 150 * row)
    rectangle(node, 152, 112, {r = 0, g = 20, b = 40, a = 70})
    put(node, text(cell.name, 11), 0, 65)
    updates[#updates + 1] = cell.fill(node)
end

local time = 0
scene:scheduleUpdateWithPriorityLua(function(seconds)
    time = time + seconds
    for _, update in ipairs(updates) do update(time) end
end, 0)
director:runWithScene(scene)
