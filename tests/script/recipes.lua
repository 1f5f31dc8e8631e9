-- Runs the code of each recipe in docs/recipes.md, and checks that it works as described.

local director, files = cc.Director:getInstance(), cc.FileUtils:getInstance()
local folder = files:getSearchPaths()[1]
files:addSearchPath(folder .. '../../../game/res/')
files:setFilenameLookupDictionary {
    ['lift.png'] = 'box.png', ['bullet.png'] = 'star.png', ['link.png'] = 'star.png',
    ['hero.png'] = 'star.png', ['fonts/mine.ttf'] = 'fonts/Quicksand-Bold.ttf',
}

local texts, page = {}, io.open '../docs/recipes.md':read '*a'
for title, text in page:gsub('\n## ', '\1'):gmatch '\1([^\n]+)([^\1]*)' do texts[title] = text end

local given
local function put(node, x, y)
    node:setPosition(x, y)
    given.scene:addChild(node)
    return node
end
local function near(a, b, reach) return math.abs(a - b) < (reach or 0.01) end

--- Runs the code of a recipe in a new scene, which has the objects that the recipes expect. The code `use` is appended
--- to the recipe, and may return results.
local function cook(title, use, prepare)
    local scene = cc.Scene:createWithPhysics()
    director:replaceScene(scene)
    stage.step()
    given = setmetatable({scene = scene, world = scene:getPhysicsWorld(), size = director:getWinSize()}, {__index = _G})
    given.hero = put(cc.Sprite:create 'star.png', 100, 100)
    for i, name in ipairs {'leftButton', 'rightButton', 'jumpButton', 'upButton', 'downButton'} do
        given[name] = put(ccui.Button:create 'button.png', 150 * i - 60, 280)
    end
    if prepare then prepare() end
    scene.scheduleUpdateWithPriorityLua = false   -- the game's own update function already exists
    local code = {}
    for part in texts[title]:gmatch '```lua(\n.-)```' do code[#code + 1] = part end
    texts[title] = nil
    code[#code + 1] = use
    return setfenv(assert(loadstring(table.concat(code), title)), given)()
end
local function hold(button, steps)
    local x, y = given[button]:getPosition()
    stage.touchBegan(x, y)
    stage.steps(steps)
    stage.touchEnded(x, y)
    stage.step()
end

local lift, ground = cook('Platformer: run and jump on tiles', [[
    lifts[1] = cc.Sprite:create 'lift.png'
    map:addChild(lifts[1])
    return lifts[1], ground
]])
local hero = given.hero
local function stands(x, y) return near(hero:getPositionX(), x, 4) and near(hero:getPositionY(), y) end
lift:setPosition(450, -200)
stage.steps(30)
assert(stands(100, 32))
hold('rightButton', 40)                                    -- onto the slope
assert(near(hero:getPositionX(), 233, 10) and near(hero:getPositionY() - 32, hero:getPositionX() - 224))
hold('rightButton', 100)                                   -- over the hill, to the wall
assert(stands(372, 32))
hero:setPosition(100, 32)
stage.step()
hold('jumpButton', 60)                                     -- through the ledge from below
assert(stands(100, 128))
hold('downButton', 40)                                     -- and down again
assert(stands(100, 32))
hold('jumpButton', 60)
hold('leftButton', 40)                                     -- beside it, too
assert(near(hero:getPositionY(), 32))
local top = lift:getContentSize().height / 2
hero:setPosition(430, 60)
lift:setPosition(430, 50 - top)
stage.steps(10)
lift:runAction(cc.Sequence:create(
    cc.MoveBy:create(1, {x = 0, y = 100}), cc.MoveBy:create(0.5, {x = 20, y = -50}), cc.MoveBy:create(1, {x = 0, y = -100})))
for _ = 1, 160 do
    stage.step()
    assert(stands(lift:getPositionX(), math.max(32, lift:getPositionY() + top)))   -- on the lift or on the floor
end
for column = 0, 2 do ground:removeTileAt {x = column, y = ground:getLayerSize().height - 1} end
hero:setPosition(48, 60)
stage.steps(60)
assert(hero:getPositionY() < -100)                         -- falls into a pit

local more = 'Platformer with physics: ladders, springs and water'
texts[more] = texts['Platformer with physics: run and jump'] .. texts[more]   -- it needs the code of the hero

local stun = cook('Platformer with physics: run and jump', 'return function() stun = 0.5 end', function()
    local edges = {
        {x = 0, y = 0}, {x = 150, y = 0}, {x = 210, y = 40}, {x = 240, y = 40}, {x = 300, y = 0}, {x = 400, y = 0},
        {x = 400, y = 60},
    }
    put(cc.Node:create(), 0, 0):setPhysicsBody(cc.PhysicsBody:createEdgeChain(edges))
    local coin = cc.PhysicsBody:createCircle(10)           -- the hero runs past it
    coin:setDynamic(false)
    coin:setCollisionBitmask(0)
    put(cc.Node:create(), 330, 11):setPhysicsBody(coin)
end)
hero = given.hero
for height = 800, 1000, 50 do                              -- falls from high above in slow frames
    hero:setPositionY(height)
    stage.steps(90, 0.25)
    assert(near(hero:getPositionY(), 21, 1))
end
hold('rightButton', 240)
assert(near(hero:getPositionX(), 379, 1) and near(hero:getPositionY(), 21, 1))
stun()
hero:getPhysicsBody():setVelocity {x = -100, y = 300}
hold('rightButton', 29)
assert(near(hero:getPositionX(), 329, 2))                  -- he flies back, although the player holds "right"
stage.steps(60)
local peak = 0
for _ = 1, 5 do                                            -- he can't jump in the air
    hold('jumpButton', 9)
    peak = math.max(peak, hero:getPositionY())
end
assert(near(peak, 159, 4))
hold('leftButton', 240)
assert(near(hero:getPositionX(), 20, 4) and near(hero:getPositionY(), 21, 1))   -- the end of the level
hero:setPositionX(130)
put(cc.Node:create(), 0, 0):setPhysicsBody(cc.PhysicsBody:createEdgeSegment({x = 60, y = 0}, {x = 0, y = 100}))
hold('leftButton', 240)
assert(near(hero:getPositionX(), 72, 4) and near(hero:getPositionY(), 21, 1))   -- the slope is too steep
local function putStatic(body, x, y)
    body:setDynamic(false)
    put(cc.Node:create(), x, y):setPhysicsBody(body)
end
putStatic(cc.PhysicsBody:createPolygon {{x = 300, y = 0}, {x = 400, y = 0}, {x = 400, y = 58}}, 0, 0)
hero:setPosition(340, 50)
stage.steps(10)
local x = hero:getPositionX()
stage.steps(60)
assert(near(hero:getPositionX(), x, 1) and hero:getPositionY() > 40)            -- he stands still on a slope
putStatic(cc.PhysicsBody:createBox {width = 100, height = 20}, 240, 100)
hero:setPosition(300, 128)                                 -- his centre is already beyond the edge of the block
stage.steps(3)
hold('jumpButton', 20)
assert(hero:getPositionY() > 200)
hero:setPosition(300, 128)
stage.steps(600)                                           -- he doesn't slip off while he waits there
assert(near(hero:getPositionX(), 290, 3) and near(hero:getPositionY(), 130, 1))
local function putHero(x, y)
    hero:setPosition(x, y)
    hero:getPhysicsBody():setVelocity {x = 0, y = 0}
    stage.steps(20)
end
local platform = cc.PhysicsBody:createBox {width = 100, height = 20}
putStatic(platform, 100, 600)
platform:getNode():runAction(cc.MoveBy:create(2, {x = 0, y = -400}))
putHero(100, 631)
local height = hero:getPositionY()
hold('jumpButton', 10)
assert(hero:getPositionY() > height + 50)                  -- he can jump from a lift that goes down
put(cc.Node:create(), 500, 0):setPhysicsBody(cc.PhysicsBody:createEdgeChain {
    {x = 0, y = 0}, {x = 100, y = 0}, {x = 200, y = 58}, {x = 200, y = 66}, {x = 300, y = 124}, {x = 400, y = 124},
})
putHero(550, 21)
hold('rightButton', 120)
assert(hero:getPositionX() > 800)                          -- a small step on a slope doesn't stop him

local ladders, springs, pools = cook(more, 'return ladders, springs, pools', function()
    put(cc.Node:create(), 0, 0):setPhysicsBody(cc.PhysicsBody:createEdgeSegment({x = 0, y = 10}, {x = 480, y = 10}))
end)
hero = given.hero
ladders[1] = {x = 90, y = 6, width = 20, height = 104}     -- begins slightly below the ground
springs[1] = {x = 200, y = 10, width = 20, height = 10}
pools[1] = {x = 300, y = 10, width = 180, height = 150}
local function press(button, steps)
    given[button]:setHighlighted(true)
    stage.steps(steps)
    given[button]:setHighlighted(false)
end
putHero(100, 31)
given.downButton:setHighlighted(true)
press('rightButton', 20)                                   -- with "down", he still walks past the foot of the ladder
given.downButton:setHighlighted(false)
assert(hero:getPositionX() > 120)
hero:setPosition(100, 31)
press('upButton', 100)
assert(near(hero:getPositionY(), 132, 0.1))                -- he stands on the ladder
press('downButton', 30)
stage.steps(10)                                            -- and holds on to it
assert(near(hero:getPositionX(), 100) and near(hero:getPositionY(), 72, 3))
press('rightButton', 33)                                   -- down, and onto the spring
stage.steps(20)
assert(hero:getPositionY() > 150)
hero:setPosition(350, 300)
stage.steps(75)
local depth = hero:getPositionY()
stage.steps(20)
assert(near(depth - hero:getPositionY(), 30, 3))           -- he sinks slowly
hold('jumpButton', 10)
assert(hero:getPositionY() > depth)

stage.touchBegan(190, 120)                                 -- the thumb stays on the stick when a new scene begins
cook('Virtual stick with eight directions', '', function()
    local still = put(cc.Node:create(), 0, 0)              -- contains the buttons in a scrolling level
    still:setLocalZOrder(5)
    given.leftButton = ccui.Button:create 'button.png'
    given.leftButton:setPosition(120, 125)
    still:addChild(given.leftButton)
end)
local function expect(sides)                               -- such as 'left up'
    for _, side in ipairs {'left', 'right', 'up', 'down'} do
        local isExpected = sides:find(side) ~= nil
        assert(given[side .. 'Button']:isHighlighted() == isExpected, side .. ' instead of ' .. sides)
    end
end
local directions = {'right', 'right up', 'up', 'left up', 'left', 'left down', 'down', 'right down'}
stage.touchMoved(180, 120)
expect 'right'
stage.touchEnded(180, 120)
stage.touchBegan(120, 125)
expect ''
for i, sides in ipairs(directions) do
    for _, turn in ipairs {-20, 20} do
        local angle = math.rad(45 * (i - 1) + turn)
        stage.touchMoved(120 + 150 * math.cos(angle), 120 + 150 * math.sin(angle))
        expect(sides)
    end
end
stage.touchMoved(60, 120)
stage.touchBegan(120, 200, 1)                              -- another finger helps
expect 'left up'
stage.touchEnded(60, 120)
expect 'up'
stage.touchBegan(390, 280)
assert(given.jumpButton:isHighlighted())
expect 'up'
stage.touchEnded(390, 280)
stage.touchEnded(120, 200, 1)
expect ''

local ball
cook('Tilt the device to steer (accelerometer)', '', function()
    ball = put(cc.Node:create(), 240, 160)
    ball:setPhysicsBody(cc.PhysicsBody:createCircle(10))
end)
stage.touchBegan(470, 160)
stage.steps(30)
assert(ball:getPositionX() > 300 and near(ball:getPositionY(), 160, 5))
given.tilt = {x = 0, y = -1}
stage.steps(30)
assert(ball:getPositionY() < 100)
stage.touchEnded(470, 160)

cook('Camera: follow, zoom, shake and parallax', '', function()
    given.hills, given.level = put(cc.Node:create(), 0, 0), put(cc.Node:create(), 0, 0)
    given.level:addChild(given.hero)
    given.hero:setPosition(1000, 300)
end)
given.hero:scheduleUpdateWithPriorityLua(function() given.hero:setPositionX(given.hero:getPositionX() + 10) end, 0)
for frame = 1, 60 do
    stage.step()
    local place = given.scene:convertToNodeSpace(given.hero:convertToWorldSpaceAR {x = 0, y = 0})
    assert(near(place.x, 240 + 60 * given.level:getScale()) and near(place.y, 160 + 60 * given.level:getScale()))
end
assert(given.level:getScale() == 2 and near(given.hills:getPositionX(), 0.15 * given.level:getPositionX()))

local houses = {}
local view = cook('Map: drag with one finger, zoom with two (pinch)', 'return view', function()
    given.map = cc.Node:create()
    given.map:setContentSize {width = 960, height = 960}
    local house = ccui.Button:create 'button.png'
    house:setPosition(100, 100)
    house:addTouchEventListener(function(_, event) houses[#houses + 1] = event end)
    given.map:addChild(house)
end)
local function placeOnMap(x, y)
    local place = given.map:convertToNodeSpace {x = x, y = y}
    return math.floor(place.x + 0.5), math.floor(place.y + 0.5)
end
stage.step()
stage.touchBegan(300, 200)
for _, x in ipairs {280, 240, 200} do
    stage.touchMoved(x, 200)
    stage.steps(20)   -- it comes to rest
end
stage.touchEnded(200, 200)
stage.steps(60)
assert(near(view:getContentOffset().x, -80, 2))
local x, y = placeOnMap(240, 160)
stage.pinch(240, 160, 50, 75)
stage.steps(60)
assert(near(given.map:getScale(), 1.5))
assert(select(1, placeOnMap(240, 160)) == x and select(2, placeOnMap(240, 160)) == y)
stage.touchBegan(240, 160)   -- moves the map, before another finger joins it
for x = 250, 290, 10 do
    stage.step()
    stage.touchMoved(x, 160)
end
stage.touchBegan(400, 160, 1)
for x = 280, 240, -10 do
    stage.step()
    stage.touchMoved(x, 160)
end
stage.touchEnded(240, 160)
stage.touchEnded(400, 160, 1)
stage.step()
local left = view:getContentOffset().x
stage.steps(60)
assert(view:getContentOffset().x == left)
stage.touchBegan(200, 160)
stage.touchBegan(280, 160, 1)
stage.step()
stage.touchMoved(270, 160, 1)
stage.step()
stage.touchEnded(270, 160, 1)
local scale = given.map:getScale()
x, y = placeOnMap(200, 160)
stage.step()
stage.touchMoved(230, 170)   -- the finger that is left
stage.step()
assert(given.map:getScale() == scale and select(1, placeOnMap(230, 170)) == x and select(2, placeOnMap(230, 170)) == y)
stage.touchEnded(230, 170)
stage.step()
stage.pinch(240, 160, 200, 10)
stage.steps(60)
assert(near(given.map:getScale(), 0.5) and view:getContentOffset().x == 0 and view:getContentOffset().y <= 0)
assert(#houses == 0)
local place = given.map:convertToWorldSpace {x = 100, y = 100}
stage.touchBegan(place.x, place.y)
stage.touchEnded(place.x, place.y)
assert(#houses == 2 and houses[2] == 2)
stage.touchBegan(240, 160, 1)   -- rests, like the right mouse button
stage.touchBegan(290, 160)
for x = 300, 340, 10 do
    stage.touchMoved(x, 160)
    stage.step()
end
stage.touchEnded(340, 160)
stage.touchEnded(240, 160, 1)
stage.steps(60)
assert(near(given.map:getScale(), 0.5 * 100 / 60))

local fire, enemies, bullets = cook('Shooter: many bullets and enemies', 'return fire, enemies, bullets')
for i = 1, 3 do enemies[i] = put(cc.Sprite:create 'star.png', 100 * i, 250) end
given.hero:setPosition(200, 50)
fire()
stage.steps(30)
assert(#enemies == 2 and #bullets == 0 and enemies[2]:getPositionX() == 300)
fire()
stage.steps(60)
assert(#enemies == 2 and #bullets == 0)

local flash = cook('Flash white when hit', 'return flash')
stage.step()
local blue = stage.pixel(100, 100).b
flash(given.hero)
stage.step()
assert(stage.pixel(100, 100).b > 240 and stage.pixel(62, 62).b == 0)
stage.steps(20)
assert(stage.pixel(100, 100).b == blue and given.hero:getChildrenCount() == 0)

local slowDown = cook('Slow motion, but not for the score', [[
    return function(seconds) slow = seconds end
]], function()
    given.score = put(cc.Node:create(), 0, 0)
end)
slowDown(1)
for _, node in ipairs {given.score, given.hero} do node:runAction(cc.MoveTo:create(1, {x = 200, y = 100})) end
stage.steps(59)
assert(near(given.score:getPositionX(), 195, 5) and near(given.hero:getPositionX(), 130, 2))
stage.steps(10)
assert(near(given.hero:getPositionX(), 144, 5))
slowDown(9)                                                -- the next scene has the normal speed again
stage.step()

local glasses = {}
cook('Break things that are hit hard (impact speed)', [[for _, body in ipairs(world:getAllBodies()) do
    body:setTag(GLASS)
    body:setContactTestBitmask(-1)
end]], function()
    given.world:setGravity {x = 0, y = -900}
    put(cc.Node:create(), 0, 0):setPhysicsBody(cc.PhysicsBody:createEdgeSegment({x = 0, y = 10}, {x = 480, y = 10}))
    for i, height in ipairs {50, 200} do
        glasses[i] = put(cc.Node:create(), 100 * i, height)
        glasses[i]:setPhysicsBody(cc.PhysicsBody:createBox {width = 20, height = 20})
    end
end)
assert(director:getScheduler():getTimeScale() == 1)
stage.steps(60)
assert(tolua.cast(glasses[1], 'cc.Node') and not tolua.cast(glasses[2], 'cc.Node'))

local tie = cook('Rope for heavy loads', 'return tie', function() given.world:setGravity {x = 0, y = -900} end)
local hook, load = put(cc.Node:create(), 240, 300), put(cc.Node:create(), 360, 300)
hook:setPhysicsBody(cc.PhysicsBody:createCircle(5))
hook:getPhysicsBody():setDynamic(false)
load:setPhysicsBody(cc.PhysicsBody:createCircle(20, {density = 10, restitution = 0, friction = 1}))
local carrier, link = tie(hook:getPhysicsBody(), load:getPhysicsBody(), 8)
for _ = 1, 200 do
    stage.step()
    local x, y = load:getPosition()
    assert(math.sqrt((x - 240) ^ 2 + (y - 300) ^ 2) < 125)
end
given.world:removeJoint(carrier, true)                     -- cuts the rope
link:removeFromParent()
stage.steps(60)
assert(load:getPositionY() < 0)

local reveal = cook('Fog of war', 'return reveal', function()
    put(cc.LayerColor:create {r = 255, g = 255, b = 255, a = 255}, 0, 0)
end)
reveal(120, 80, 60)
stage.step()
assert(stage.pixel(120, 80).r == 255 and stage.pixel(120, 100).r == 255 and stage.pixel(120, 160).r == 0)
reveal(120, 160, 60)
stage.step()
assert(stage.pixel(120, 80).r == 255 and stage.pixel(120, 160).r == 255 and stage.pixel(360, 80).r == 0)

local addLamp = cook('Light in the dark (lamps and torches)', 'return addLamp', function()
    put(cc.LayerColor:create {r = 255, g = 255, b = 255, a = 255}, 0, 0)
end)
local torch = put(cc.Node:create(), 400, 250)
addLamp(torch, 50)
torch:scheduleUpdateWithPriorityLua(function() torch:setPositionX(torch:getPositionX() - 20) end, 0)
for _, x in ipairs {380, 360} do                           -- the light keeps up with its owner
    stage.step()
    local function lightAt(x) return stage.pixel(x, 250).r end
    assert(lightAt(x) > 200 and near(lightAt(x + 60), 255 / 10, 2) and near(lightAt(x - 18), lightAt(x + 18), 9))
end
torch:removeFromParent()
stage.steps(2)
assert(stage.pixel(360, 250).r < 30)

local flip, card = cook('Flip a card', [[
    local card = newCard 'star.png'
    card:setPosition(240, 160)
    scene:addChild(card)
    return flip, card
]])
local face = card:getChildren()[1]
local front = director:getTextureCache():addImage 'planet1.png'
local function widthOf(node) return node:getNodeToParentTransform()[1] end
flip(card, 'planet1.png')
flip(card, 'planet1.png')   -- a second tap
stage.steps(8)
assert(near(face:convertToWorldSpaceAR({x = 0, y = 0}).x, 240) and face:getTexture() ~= front and widthOf(card) > 0 and widthOf(card) < 0.5)
stage.steps(4)
assert(face:getTexture() == front and widthOf(card) > 0 and widthOf(card) < 0.5)
stage.steps(10)
assert(face:getTexture() == front and near(widthOf(card), 1))

local deal, hand = cook('Drag and drop: play a card from a list', 'return deal, hand')
for _ = 1, 9 do deal 'box.png' end
stage.steps(2)
local function drag(x, y, toX, toY)
    stage.touchBegan(x, y)
    for part = 0.1, 1.05, 0.1 do
        stage.touchMoved(x + part * (toX - x), y + part * (toY - y))
        stage.step()
    end
    stage.touchEnded(toX, toY)
    stage.steps(2)
end
local before = given.scene:getChildrenCount()
drag(400, 60, 250, 250)
assert(hand:getInnerContainer():getPositionX() > -100)   -- the list doesn't scroll under the card
assert(#hand:getItems() == 8 and given.scene:getChildrenCount() == before + 1)
assert(near(given.scene:getChildren()[before + 1]:getPositionY(), 250))
drag(250, 250, 100, 60)                                 -- taken back and played again
assert(#hand:getItems() == 9)
drag(100, 60, 250, 250)
drag(400, 60, 230, 140)                                 -- only scrolls
assert(#hand:getItems() == 8 and given.scene:getChildrenCount() == before + 1)
assert(hand:getInnerContainer():getPositionX() < -100)

local match, swaps = 'Match-3: a board of gems', {}
for i = 1, 16 do                                           -- a small board, whose cells are numbered row by row
    if i % 4 > 0 then swaps[#swaps + 1] = {i, i + 1} end
    if i < 13 then swaps[#swaps + 1] = {i, i + 4} end
end
local function hasLine(kinds, a, b)                        -- after these two gems are swapped
    kinds[a], kinds[b] = kinds[b], kinds[a]
    local lines = ''
    for i = 1, 4 do
        lines = lines .. ' ' .. table.concat(kinds, '', 4 * i - 3, 4 * i) .. ' '
        for k = i, 16, 4 do lines = lines .. kinds[k] end
    end
    kinds[a], kinds[b] = kinds[b], kinds[a]
    return lines:find '(%d)%1%1' ~= nil
end
local function readGems(board, bottom)                     -- returns the kind of each gem
    local kinds, moves = {}, 0
    for _, gem in ipairs(board:getChildren()) do
        local x, y = gem:getPosition()
        assert(near(x % 70, 35) and near(y % 70, 35))
        kinds[math.floor(x / 70) + 4 * math.floor((y - bottom) / 70) + 1] = gem.kind
    end
    for _, swap in ipairs(swaps) do moves = moves + (hasLine(kinds, unpack(swap)) and 1 or 0) end
    assert(#kinds == 16 and board:getChildrenCount() == 16 and moves > 0 and not hasLine(kinds, 1, 1))
    return kinds
end
local recipe = texts[match]
math.randomseed(1)
for _, count in ipairs {3, 6} do                           -- lines are frequent with 3 kinds; with 6, moves run out
    texts[match] = recipe:gsub('7, 8, 5, 80', '4, 4, ' .. count .. ', 70')
    local board = cook(match, 'return board')
    local function rest()
        repeat stage.step() until board:getNumberOfRunningActions() == 0
        return readGems(board, 0)
    end
    readGems(board, 280)                                   -- the first gems are still above the board
    director:getScheduler():setTimeScale(20)
    local kinds, corner = rest(), board:convertToWorldSpace {x = 35, y = 35}
    for _ = 1, 150 do
        local first, before = swaps[math.random(#swaps)], table.concat(kinds)
        local isLine = hasLine(kinds, unpack(first))
        for _, swap in ipairs {first, swaps[math.random(#swaps)]} do   -- the second swipe comes while gems are moving
            local x, y = corner.x + (swap[1] - 1) % 4 * 70, corner.y + math.floor((swap[1] - 1) / 4) * 70
            local isRight = swap[2] == swap[1] + 1
            stage.touchBegan(x, y)
            stage.touchMoved(x + (isRight and 30 or 0), y + (isRight and 0 or 30))
            stage.touchEnded(x, y)
        end
        kinds = rest()
        assert(isLine == (table.concat(kinds) ~= before))
    end
    stage.touchBegan(corner.x, corner.y)
    for distance = 30, 60, 30 do                           -- each touch moves only one gem
        stage.touchMoved(corner.x + distance, corner.y)
        assert((board:getNumberOfRunningActions() > 0) == (distance == 30))
        rest()
    end
    stage.touchEnded(corner.x, corner.y)
    director:getScheduler():setTimeScale(1)
end

local say = cook('Typewriter text with coloured words', 'return say')
local label = put(say 'Über den *Drachen* von Wales ist dies zu lang für *eine* Zeile.', 240, 160)
local function letter(text)
    local position = select(2, label:getString():match('^(.-)' .. text):gsub('[^\128-\191]', ''))
    return label:getLetter(position)
end
stage.steps(30)
assert(letter 'ber':getOpacity() == 255 and letter 'Zeile':getOpacity() == 0)
stage.steps(200)
assert(letter 'Zeile':getOpacity() == 255 and letter 'Zeile':getColor().g == 255)
assert(letter 'Drachen':getColor().g == 90 and letter 'eine':getColor().g == 90)

local taps = 0
local showOnly = cook('Tutorial: a dark screen with a hole', 'return showOnly', function()
    put(cc.LayerColor:create {r = 255, g = 255, b = 255, a = 255}, 0, 0)
    for _, side in ipairs {'left', 'right'} do
        given[side .. 'Button']:setLocalZOrder(1)
        given[side .. 'Button']:addTouchEventListener(function(_, event) taps = taps + (event == 2 and 1 or 0) end)
    end
end)
local dark = showOnly({x = 90, y = 280}, 30)
for step, count in ipairs {1, 3} do
    hold('leftButton', 1)
    hold('rightButton', 1)
    assert(taps == count)
    assert(stage.pixel(240, 100).r == (step == 1 and 75 or 255) and stage.pixel(90, 255).r == 255)
    if step == 1 then dark:removeFromParent() end
end

--- Whether each point of the design, which is four pixels of the window, has a single colour.
local function hasHardPixels()
    for x = 150, 248, 2 do
        for y = 110, 208, 2 do
            local first = stage.pixel(x, y).r
            if stage.pixel(x + 1, y).r ~= first or stage.pixel(x, y + 1).r ~= first then return false end
        end
    end
    return true
end
local sharpen, screen = cook('Pixel art: large, hard pixels', 'return sharpen, screen', function()
    put(cc.Sprite:create 'comet.png', 100, 80)
end)
stage.step()
assert(not hasHardPixels())
sharpen 'comet.png'
stage.step()
assert(hasHardPixels())
screen:addChild(cc.LayerColor:create {r = 0, g = 0, b = 0, a = 255})
local comet = cc.Sprite:create 'comet.png'
comet:setPosition(100, 80)
comet:setRotation(30)
screen:addChild(comet)
stage.steps(2)
assert(stage.pixel(200, 160).r > 0 and hasHardPixels())
director:getOpenGLView():setDesignResolutionSize(480, 320, 0)

local fit = cook('Shrink text to fit a box', 'return fit')
for text, isShort in pairs {Play = true, ['Play it once more from the beginning'] = false} do
    local label = put(cc.Label:createWithSystemFont(text, 'Sans', 30), 240, 160)
    fit(label, 200, 50)
    local box = label:getBoundingBox()
    assert(box.width < 200.1 and box.height < 50 and (label:getScale() == 1) == isShort)
end

local sent = {}
local box = cook('Chat: send a line with Return', 'return box', function()
    function given.send(text) sent[#sent + 1] = text end
end)
stage.step()
stage.tap(240, 40)
for _, text in ipairs {'Hello\n', 'again\n', 'half'} do   -- the keyboard stays open
    stage.type(text)
    stage.step()
end
stage.tap(240, 200)
stage.steps(2)
stage.type ' a line\n'
stage.steps(2)
assert(table.concat(sent, ' ') == 'Hello again' and box:getText() == 'half')

local languages = 'Texts in several languages'
local text = texts[languages]
for code, expected in pairs {de = 'Spielen', ja = 'Play'} do
    texts[languages] = text
    local translate = cook(languages, 'texts.en.new = "New" return translate', function()
        local app = {getCurrentLanguageCode = function() return code end}
        given.cc = setmetatable({Application = {getInstance = function() return app end}}, {__index = cc})
        given.playButton = given.leftButton
    end)
    assert(given.playButton:getTitleText() == expected and translate 'new' == 'New')
end

local turn   -- where the hero turns round
cook('Cut-scene with a coroutine', '', function()
    given.scene:runAction(cc.DelayTime:create(9))          -- so the scene's actions come before those of the hero
    function given.hero:setFlippedX() turn = self:getPositionX() end
end)
stage.steps(50)
assert(not turn)
stage.steps(15)
assert(turn == 300)
stage.steps(40)
assert(given.hero:getPositionY() > 130)

local move
cook('Chess: a computer opponent with a long search', '', function()
    function given.findMove(rest)
        local start = os.clock()
        while os.clock() < start + 0.03 do rest() end
        return 'e4'
    end
    function given.play(found) move = found end
end)
stage.step()
assert(not move)
stage.steps(9)
assert(move == 'e4')

local acts = 0
local repeatWhileHeld = cook('Repeat while a button is held', 'return repeatWhileHeld')
repeatWhileHeld(given.rightButton, function() acts = acts + 1 end)
hold('rightButton', 20)                                    -- a short press
assert(acts == 1)
hold('rightButton', 62)
assert(acts > 5)
acts = 0
stage.steps(60)
assert(acts == 0)

cook('Turn pages with a short swipe', '', function()
    given.pages = put(ccui.PageView:create(), 0, 0)
    given.pages:setSize(given.size)
    for _ = 1, 4 do given.pages:addPage(ccui.Layout:create()) end
    given.pages:getPage(0):addChild(given.rightButton)
end)
-- Two fingers turn one page, also on a button, and while the page before is still moving. Hidden pages don't turn.
for i, expected in ipairs {1, 2, 2} do
    given.pages:setVisible(i < 3)
    for finger, y in ipairs {280, 100} do stage.touchBegan(240, y, finger) end
    for finger, y in ipairs {280, 100} do stage.touchMoved(180, y, finger) end
    stage.step()
    for finger, y in ipairs {280, 100} do stage.touchEnded(180, y, finger) end
    assert(given.pages:getCurPageIndex() == expected, i)
    stage.steps(i == 1 and 2 or 20)
end

local savePicture, loadPicture = cook('Save slot with a screenshot', 'return savePicture, loadPicture')
for x = 400, 476, 4 do put(cc.LayerColor:create({r = 255, g = 255, b = 255, a = 255}, 1, 40), x, 0) end
stage.step()
for _, x in ipairs {100, 300} do
    given.hero:setPositionX(x)
    given.hero:runAction(cc.CallFunc:create(given.onApplicationDidEnterBackground))
    stage.step()
    local picture = put(loadPicture 'slot1.png', 240, 200)
    assert(picture:getContentSize().width == 120)
    stage.step()
    assert(stage.pixel(240 - 60 + x / 4, 200 - 40 + 25).r > 200 and stage.pixel(240 - 60 + 50, 200).r == 0)
    assert(near(stage.pixel(240 - 60 + 110, 200 - 40 + 5).r, 255 / 4, 2))   -- thin lines keep their width
    picture:removeFromParent()
end
local leave = given.onApplicationDidEnterBackground
director:replaceScene(cc.Scene:create())
stage.step()
os.remove(files:getWritablePath() .. 'slot1.png')
leave()                                                    -- saves no picture after the scene has ended
assert(not files:isFileExist(files:getWritablePath() .. 'slot1.png'))

local addScore, showScores = cook('Best scores: a list with names', 'return addScore, showScores', function()
    given.game = {level = 1}
    function given.saveGame(game) given.saved = require 'cjson'.encode(game) end
end)
showScores()                                               -- at the first start, the list is empty
for i, case in ipairs {
    {50, 1}, {70, 1}, {50, 3}, {60, 2}, {10, 5}, {10, 6}, {10, 7}, {10, 8}, {10, 9}, {10, 10}, {10}, {20, 5},
} do
    assert(addScore('Player ' .. i, case[1]) == case[2], i)
end
given.game = require 'cjson'.decode(given.saved)
showScores()
local shown = {}
for _, node in ipairs(given.scene:getChildren()) do shown[#shown + 1] = node.getString and node:getString() end
assert(table.concat(shown, ' ', 1, 9) == '1 Player 2 70 2 Player 4 60 3 Player 1 50' and #shown == 30)

local now = 1.8e9
local earn, settings = cook('Idle game: earn coins while the player is away', 'return earn, settings', function()
    given.os = {time = function() return now end}
end)
settings:setIntegerForKey('coins', 5)
local coins = 5
-- The first case is the first start.
for _, case in ipairs {{1e6, 0}, {100, 100}, {0, 0}, {-100, 0}, {1e6, 8 * 3600}} do
    now, coins = now + case[1], coins + case[2]
    assert(earn() == case[2] and settings:getIntegerForKey 'coins' == coins)
end

-- In 3D.

files:addSearchPath(folder .. '../../games/models')
local function addFish(...)
    local model = H3D.addResource(1, 'fish/fish.scene.xml', 0)
    _h3d.load_resource()
    local fish = H3D.addNodes(given.layer:get_camera(), model)
    H3D.setNodeTransform(fish, ...)
    return fish
end
local function addLayer()
    given.layer = put(cc.Layer3D:create(), 240, 160)
    given.camera = H3D.getNodeParent(given.layer:get_camera())
end
local positionOf = cook('3D: position of a model on the screen', 'return positionOf', addLayer)
for _, isFlat in ipairs {1, 0} do
    H3D.setNodeParami(given.camera, 613, isFlat)
    if isFlat == 0 then H3D.setupCameraView(given.camera, 45, 1.5, 1, 5000) end
    local fish = addFish(-100, 60, -300, 0, 90, 0, 0.3, 0.3, 0.3)
    stage.step()
    local x, y = positionOf(fish)
    assert(x < 200 and y > 180 and stage.pixel(x, y).r > 0 and stage.pixel(240, 160).r == 0)
    H3D.removeNode(fish)
end

H3D.clear()
local title, file = '3D: fog', io.open '../tests/games/models/system/content/shaders/model.shader'
local shader, at = file:read '*a', 1
for kind, line in texts[title]:match '```diff\n(.-)```':gmatch '([ +])([^\n]*\n)' do
    if kind == '+' then shader = shader:sub(1, at) .. line .. shader:sub(at + 1)
    else at = assert(shader:find('\n' .. line, at, true), line) end
    at = at + #line
end
assert(H3D.loadResource(H3D.addResource(6, 'shaders/model.shader', 0), shader, #shader))
local setFog = cook(title, 'return setFog', addLayer)
H3D.setNodeParami(given.camera, 613, 0)
H3D.setupCameraView(given.camera, 45, 1.5, 1, 5000)
local fish = addFish(0, 0, -600, 0, 90, 0, 1, 1, 1)
setFog(1, 0, 0, 600)
stage.step()
assert(stage.pixel(240, 160).r > 200 and stage.pixel(240, 160).g < 20)
setFog(0, 0, 1, 1200)
stage.step()
assert(stage.pixel(240, 160).r < 100 and stage.pixel(240, 160).b > 100)

files:setFilenameLookupDictionary {}
assert(not next(texts), next(texts))   -- each recipe has a test
