-- The examples in docs/ compile, and use only functions that exist. The same applies to the list of table fields. Links
-- lead to files and headings that exist. This test also plays the first game, tries the examples that are easy to get
-- wrong, and checks that common calls work without log lines.

local methods = {}
-- The last table contains the methods of files and strings, which belong to Lua itself.
for _, module in ipairs {cc, ccui, ccs, sp, {getmetatable(io.stdout).__index, string}} do
    for _, class in pairs(module) do
        for name in pairs(type(class) == 'table' and class or {}) do methods[name] = true end
    end
end

local function check(code, place)
    assert(loadstring(code, place))
    code = code:gsub('%-%-[^\n]*', ''):gsub("'[^'\n]*'", "''")
    for module, name in code:gmatch '%f[%w_](%l+)%.(%u%w+)' do
        assert(not _G[module] or _G[module][name], place .. ' has no ' .. module .. '.' .. name)
    end
    for name in code:gmatch ':([%a_][%w_]*)' do
        assert(methods[name] or code:find('function %u%l+:' .. name), place .. ' calls ' .. name)
    end
end

local examples = 0
for file in io.popen 'ls ../README.md ../docs/*.md':lines() do
    for code in io.open(file):read '*a':gmatch '```lua\n(.-)```' do
        check(code, file)
        examples = examples + 1
    end
end
assert(examples > 20)

local pages = {}   -- the anchors of their headings, by path
local function getAnchors(path)
    if pages[path] then return pages[path] end
    pages[path] = {}
    for heading in ('\n' .. io.open(path):read '*a'):gmatch '\n#+ ([^\n]+)' do
        pages[path][heading:lower():gsub('[^%w _-]', ''):gsub(' ', '-')] = true
    end
    return pages[path]
end
for page in io.popen 'ls ../README.md ../docs/*.md ../docs/api/*.md':lines() do
    local text = io.open(page):read '*a':gsub('```.-```', ''):gsub('`[^`\n]*`', '')
    for path, anchor in text:gmatch '%]%(([^)#]*)#?([^)]*)%)' do
        path = path == '' and page or page:match '.*/' .. path
        assert(io.open(path), page .. ' has a link to ' .. path)
        assert(anchor == '' or getAnchors(path)[anchor], page .. ' has a link to ' .. path .. '#' .. anchor)
    end
end

local director, files = cc.Director:getInstance(), cc.FileUtils:getInstance()
local run = director.runWithScene
files:addSearchPath(files:getSearchPaths()[1] .. '../../../game/res/')

do   -- the first game: its menu starts it, its stars give points, and after 30 seconds, the menu shows the best score
    local nextExample = io.open '../docs/games.md':read '*a':gmatch '```lua\n(.-)```'
    local main = nextExample()
    for _, name in ipairs {'src.menu', 'src.play'} do package.loaded[name] = assert(loadstring(nextExample()))() end
    cc.UserDefault:getInstance():setIntegerForKey('best', 1)
    director.runWithScene = director.replaceScene   -- the stage has a scene already
    assert(loadstring(main))()
    init()
    director.runWithScene = run
    stage.steps(2)
    local function getBest() return director:getRunningScene():getChildren()[1]:getString() end
    assert(getBest() == 'Best: 1' and cc.SimpleAudioEngine:getInstance():isMusicPlaying())
    stage.tap(240, 128)
    stage.steps(2)
    local basket, score = unpack(director:getRunningScene():getChildren())
    stage.touchBegan(240, 100)
    for _ = 1, 300 do
        local star = director:getRunningScene():getChildren()[3]
        if star then stage.touchMoved(star:getPositionX(), 100) end
        stage.step()
    end
    stage.touchEnded(240, 100)
    assert(tonumber(score:getString()) > 1 and basket:getPositionY() == 60)
    stage.steps(1510)
    assert(tonumber(getBest():match 'Best: (%d+)') > 1)
    cc.SimpleAudioEngine:getInstance():stopMusic()
    package.loaded['src.menu'], package.loaded['src.play'] = nil, nil   -- the sample game has scripts of these names
end

--- Runs the example on a page of docs/ that contains `words`, with `given` as its globals. The code `use` is appended
--- to the example, and may return results.
local function try(page, words, given, use)
    for code in io.open('../docs/' .. page):read '*a':gmatch '```lua\n(.-)```' do
        if code:find(words, 1, true) then
            return setfenv(assert(loadstring(code .. (use or ''), words)), setmetatable(given, {__index = _G}))()
        end
    end
    error(words)
end

do   -- quick taps don't send the hero beyond their position or enlarge him, and after a hit, he walks on
    local scene, hero = cc.Scene:create(), cc.Sprite:create 'star.png'
    director:replaceScene(scene)
    scene:addChild(hero)
    stage.step()
    local given = {hero = hero}
    for _ = 1, 3 do
        given.replace = try('games.md', 'stopActionByTag', given, 'return replace')
        stage.steps(8)
    end
    stage.steps(60)
    assert(hero:getPositionX() == 800 and hero:getScale() == 1)

    files:setFilenameLookupDictionary {['hero.png'] = 'button.png'}
    local hit = try('games.md', 'local function animate', given, 'return hit')
    local function expect(pictures)   -- the number of the picture every 0.1 seconds
        for picture in pictures:gmatch '%d' do
            stage.steps(6)
            assert(hero:getTextureRect().x == 64 * (picture - 1), pictures)
        end
    end
    expect '1234123'
    hit()
    expect '556612341'
    hero:stopAllActions()
    files:setFilenameLookupDictionary {}
end

do   -- positions on an isometric map
    files:addSearchPath(files:getSearchPaths()[1] .. '../../games/effects/res/')
    local map = cc.TMXTiledMap:create 'island.tmx'
    local size, tiles, ground = map:getContentSize(), map:getMapSize(), map:getChildren()[1]
    local tileAt, positionOf = try(
        'games.md', 'down - right', {size = size, tiles = tiles}, 'return tileAt, positionOf')
    for i = 0, tiles.width * tiles.height - 1 do
        local column, row = i % tiles.width, math.floor(i / tiles.width)
        local corner = ground:getPositionAt {x = column, y = row}
        local tile = tileAt(corner.x + size.width / tiles.width / 2, corner.y + size.height / tiles.height / 2)
        assert(tile.x == column and tile.y == row)
        local x, y = positionOf {x = 32 * column, y = size.height - 32 * row - 48, width = 16, height = 48}
        assert(math.abs(x - corner.x - 32) + math.abs(y - corner.y - 32) < 0.01)   -- a tile has 64 x 32 points
    end
end

do   -- a hero seen from above takes the coin of his tile, and slides along a wall; trees are drawn
    local function layer(name, tiles)
        return '<layer name="' .. name .. '" width="3" height="3"><data encoding="csv">' .. tiles .. '</data></layer>'
    end
    local map = cc.TMXTiledMap:createWithXML([[
        <map orientation="orthogonal" width="3" height="3" tilewidth="32" tileheight="32">
            <tileset firstgid="1" tilewidth="32" tileheight="32"><image source="star.png"/></tileset>]] ..
            layer('coins', '1,1,1,1,1,1,1,1,1') .. layer('walls', '0,0,0,0,1,0,0,0,0') .. [[
            <objectgroup name="trees"><object gid="4" x="40" y="70" width="32" height="32"/></objectgroup></map>]], '')
    local given = {scene = cc.Scene:create(), hero = cc.Node:create()}
    given.cc = setmetatable({TMXTiledMap = {create = function() return map end}}, {__index = cc})
    given.hero:setPosition(16, 16)
    given.map, given.tileAt, given.size = try('games.md', "getLayer 'coins'", given, 'return map, tileAt, size')
    local coins = map:getLayer 'coins'
    assert(coins:getTileGIDAt {x = 0, y = 2} == 0 and coins:getTileGIDAt {x = 0, y = 0} == 1)
    local walk = try('games.md', 'local function isFree', given, 'return walk')
    map:setScale(10)   -- larger than the window, so it scrolls with him
    for _ = 1, 50 do walk(1, 1) end
    assert(given.hero:getPositionX() == 66 and given.hero:getPositionY() == 16 and map:getPositionX() == 240 - 10 * 66)
    given.walls = map:getLayer 'walls'
    local tree = try('games.md', 'object.gid', given, 'return map:getChildren()[4]')
    local box, picture = tree:getBoundingBox(), tree:getTextureRect()
    assert(box.x == 40 and box.y == 3 * 32 - 70 and picture.x == 32 and picture.y == 32)   -- the map counts y downwards
end

do   -- both slopes of a hill that was drawn as a polygon are ground, and so is a tile
    local given, load = {scene = cc.Scene:createWithPhysics()}, cc.TMXTiledMap.create
    cc.TMXTiledMap.create = function(class)
        return class:createWithXML([[
            <map orientation="orthogonal" width="10" height="10" tilewidth="32" tileheight="32">
                <tileset firstgid="1" tilewidth="32" tileheight="32"><image source="star.png"/></tileset>
                <objectgroup name="solid">
                    <object x="100" y="220"><polygon points="0,0 100,100 -100,100"/></object>
                </objectgroup>
                <layer name="ground" width="10" height="10">
                    <data encoding="csv">]] .. ('0,'):rep(58) .. '1' .. (',0'):rep(41) .. [[</data>
                </layer>
            </map>]], '')
    end
    given.map, given.addGround = try('physics.md', 'polylinePoints', given, 'return map, addGround')
    try('physics.md', 'local side = map', given)
    cc.TMXTiledMap.create = load
    director:replaceScene(given.scene)
    stage.steps(2)
    for x, expected in pairs {[50] = 50, [150] = 50, [258] = 160, [286] = 160} do
        local height
        given.scene:getPhysicsWorld():rayCast(
            function(_, hit) height = hit.contact.y end, {x = x, y = 300}, {x = x, y = 20})
        assert(math.abs(height - expected) < 2)
    end
end

do   -- a failed save keeps the previous file, and a damaged file starts a new game
    local path = cc.FileUtils:getInstance():getWritablePath() .. 'save.json'
    local function start() return try('games.md', 'os.rename', {}, 'return game, saveGame, path') end
    local game, saveGame, place = start()
    assert(game.level == 1 and place == path and saveGame {level = 2, stars = {'a', 'b'}})
    assert(not pcall(saveGame, {level = 3, hero = print}))
    assert(start().level == 2)
    os.execute('ln -s /dev/full "' .. path .. '.new"')   -- a full disk
    assert(not saveGame {level = 3} and start().level == 2)
    os.remove(path .. '.new')
    assert(saveGame {level = 4, best = math.huge} and start().level == 4 and start().best == math.huge)
    assert(saveGame {board = {[0] = {'a', [0] = 'b'}}, hats = {[12] = true}, ['3'] = 'c'})
    game = start()
    assert(game.board[0][0] == 'b' and game.board[0][1] == 'a' and game.hats[12] and game['3'] == 'c')
    for _, damaged in ipairs {'', '{"level":4,"sta', '\0\0\0'} do
        local file = io.open(path, 'w')
        file:write(damaged)
        file:close()
        assert(start().level == 1)
    end
    os.remove(path)
end

do   -- the replacement for the table `arg` counts nils, too
    local code = io.open '../docs/games.md':read '*a':match '`(local arg = .-)`'
    assert(assert(loadstring(code .. ' return arg.n'))(1, nil) == 2)
end

do   -- texts of other players are shortened between two characters
    local clean = try('network.md', 'function clean', {}, 'return clean')
    for character, length in pairs {a = 500, ['é'] = 500, ['中'] = 498, ['😀'] = 500} do
        assert(clean(character:rep(600)) == character:rep(length / #character))
        assert(clean('\n\t' .. character) == ' ' .. character)
    end
end

do   -- the pixels of a node
    local readPixels = try('shaders.md', 'function readPixels', {}, 'return readPixels')
    for factor = 1, 2 do   -- with twice the content scale factor, there are twice as many rows and columns
        director:setContentScaleFactor(factor)
        local values, columns, rows
        local green = cc.LayerColor:create({r = 0, g = 255, b = 0, a = 255}, 3, 2)
        readPixels(green, 4, 4, function(...) values, columns, rows = ... end)
        stage.step()
        assert(columns == 4 * factor and rows == columns and #values == 4 * columns * rows)
        for i = 0, columns * rows - 1 do
            local isGreen = i % columns < 3 * factor and i < 2 * factor * columns
            assert(values[4 * i + 2] == (isGreen and 255 or 0))
        end
    end
    director:setContentScaleFactor(1)
end

do   -- a grey picture keeps its shape, and gets its colours back
    local scene = cc.Scene:create()
    director:replaceScene(scene)
    local level = cc.Sprite:create 'star.png'
    level:setPosition(100, 100)
    scene:addChild(level)
    local function colorOf(state)
        level:setGLProgramState(state)
        stage.steps(2)
        local color, corner = stage.pixel(100, 100), stage.pixel(62, 62)
        assert(corner.r + corner.g + corner.b == 0)
        return color
    end
    local coloured = level:getGLProgramState()
    local grey = try('shaders.md', 'local grey', {level = level}, 'return level:getGLProgramState()')
    local before, color = colorOf(coloured), colorOf(grey)
    assert(before.r > before.b + 50 and color.r == color.g and color.g == color.b)
    assert(math.abs(color.r - 0.3 * before.r - 0.6 * before.g - 0.1 * before.b) < 2)
end

do   -- the shader for ink draws soft edges
    local scene = cc.Scene:create()
    director:replaceScene(scene)
    stage.step()
    try('shaders.md', 'local ink', {scene = scene})
    stage.step()
    assert(stage.pixel(150, 125).r == 255 and stage.pixel(150, 140).r == 0)
    local soft = 0
    for y = 125, 140 do soft = soft + (stage.pixel(150, y).r % 255 > 0 and 1 or 0) end
    assert(soft > 0)
end

do   -- a model is lit from the upper left
    local colors = {}
    for i, normal in ipairs {'-0.4 0.7 0.6', '0.4 -0.7 -0.6'} do
        local path, scene = files:getWritablePath() .. i .. '.obj', cc.Scene:create()
        local file = io.open(path, 'w')
        file:write('v -2 -2 0\nv 2 -2 0\nv 0 2 0\nvt 0.5 0.5\nvn ', normal, '\nf 1/1/1 2/1/1 3/1/1\n')
        file:close()
        files:setFilenameLookupDictionary {['ship.obj'] = path, ['ship.png'] = 'star.png'}
        director:replaceScene(scene)
        stage.step()
        try('3d.md', 'a_normal', {scene = scene}, 'ship:setPosition(200, 100)')
        stage.step()
        colors[i] = stage.pixel(200, 100)
        os.remove(path)
    end
    assert(colors[1].r > 200 and math.abs(colors[2].r - 0.2 * colors[1].r) < 3)
    files:setFilenameLookupDictionary {}
end

do   -- the hero of the first physics example lands on the floor
    local files = cc.FileUtils:getInstance()
    files:setFilenameLookupDictionary {['hero.png'] = '../../../game/res/star.png'}
    director.runWithScene = director.replaceScene
    local hero = try('physics.md', 'local floor', {}, 'return hero')
    director.runWithScene = run
    stage.steps(60)
    assert(math.abs(hero:getPositionY() - 61) < 1)
    files:setFilenameLookupDictionary {}
end

do   -- billiard balls stop after some seconds
    local scene, balls = cc.Scene:createWithPhysics(), {}
    director:replaceScene(scene)
    stage.step()
    scene:getPhysicsWorld():setGravity {x = 0, y = 0}
    for i = 1, 2 do
        local node = cc.Node:create()
        balls[i] = cc.PhysicsBody:createCircle(10)
        balls[i]:setLinearDamping(0.8)
        node:setPhysicsBody(balls[i])
        node:setPosition(100 * i, 100)
        scene:addChild(node)
    end
    local isMoving = try('physics.md', 'isMoving', {balls = balls}, 'return isMoving')
    assert(not isMoving())
    balls[2]:setVelocity {x = 0, y = -500}
    stage.steps(60)
    assert(isMoving())
    stage.steps(360)
    assert(not isMoving())
end

do   -- a flipper throws the ball that lies on it, and those that fall onto it while it turns
    local scene = cc.Scene:createWithPhysics()
    director:replaceScene(scene)
    stage.step()
    local given = {scene = scene, world = scene:getPhysicsWorld(), flipper = cc.Node:create(), hinge = cc.Node:create()}
    given.world:setGravity {x = 0, y = -900}
    try('physics.md', 'flipper', given)
    local ball = cc.Node:create()
    ball:setPhysicsBody(cc.PhysicsBody:createCircle(10))
    ball:setPosition(335, 226)
    scene:addChild(ball)
    stage.steps(10)
    assert(ball:getPositionY() < 222)
    given.isPressed = true
    stage.steps(20)
    assert(ball:getPositionY() > 300 and math.abs(given.flipper:getRotation() + 30) < 3)
    for delay = 1, 16 do
        given.isPressed = false
        stage.steps(20)
        ball:setPosition(370 + delay, 300)
        ball:getPhysicsBody():setVelocity {x = 0, y = -300}
        stage.steps(delay)
        given.isPressed = true
        stage.steps(10)
        assert(ball:getPositionY() > 250, delay)
    end
end

--- Starts a scene with gravity. Returns it with a function that adds a body whose contacts are reported.
local function startPhysics()
    local scene = cc.Scene:createWithPhysics()
    director:replaceScene(scene)
    stage.step()
    scene:getPhysicsWorld():setGravity {x = 0, y = -900}
    return scene, function(body, x, y)
        local node = cc.Node:create()
        node:setPhysicsBody(body)
        node:setPosition(x, y)
        scene:addChild(node)
        body:setContactTestBitmask(-1)
        return body
    end
end

do   -- a level scrolls and zooms between the sky and the buttons, and hills move more slowly
    local scene, add = startPhysics()
    local hero = add(cc.PhysicsBody:createCircle(20), 1000, 160)
    hero:setGravityEnable(false)
    local given = {scene = scene, hero = hero:getNode()}
    for _, name in ipairs {'sky', 'still', 'hills'} do given[name] = cc.Node:create() end
    given.sky:addChild(cc.LayerColor:create {r = 50, g = 0, b = 0, a = 255})
    given.sky:addChild(given.hills)
    given.hills:addChild(cc.LayerColor:create({r = 100, g = 0, b = 0, a = 255}, 400, 300))
    given.still:addChild(cc.LayerColor:create({r = 200, g = 0, b = 0, a = 255}, 50, 320))
    local house = cc.LayerColor:create({r = 150, g = 0, b = 0, a = 255}, 300, 100)
    house:setPositionX(760)
    scene:addChild(house)
    try('physics.md', 'local corner', given)
    -- The position of the hero, the zoom, and the right edges of the house and the hills on the screen.
    for _, case in ipairs {{1000, 1, 300, 172}, {1100, 1, 200, 142}, {1000, 2, 360, 136}} do
        given.hero:setPositionX(case[1])
        scene:setScale(case[2])
        stage.steps(2)
        local function redAt(x, y) return stage.pixel(x, y).r end
        assert(redAt(25, 10) == 200 and redAt(case[3] - 2, 10) == 150 and redAt(case[3] + 2, 10) == 50)
        assert(redAt(25, 250) == 200 and redAt(case[4] - 2, 250) == 100 and redAt(case[4] + 2, 250) == 50)
    end
end

do   -- a platform carries a crate sideways, also when it turns back
    local scene, add = startPhysics()
    local given = {scene = scene, raft = cc.Node:create()}
    given.raft:setPosition(200, 100)
    scene:addChild(given.raft)
    try('physics.md', 'raft', given)
    local material = {density = 1, restitution = 0, friction = 1}
    local crate = add(cc.PhysicsBody:createBox({width = 30, height = 30}, material), 200, 126)
    for turn = 1, 4 do
        stage.steps(125)
        assert(math.abs(given.raft:getPositionX() - (turn % 2 == 1 and 400 or 200)) < 30)
        assert(math.abs(crate:getPosition().x - given.raft:getPositionX()) < 40 and crate:getPosition().y > 124)
    end
end

do   -- a ledge stops a character that comes up the slope or jumps through it from below, until the player presses "down";
     -- only the hero collects coins
    local scene, add = startPhysics()
    add(cc.PhysicsBody:createEdgeChain {{x = 0, y = 20}, {x = 100, y = 20}, {x = 200, y = 93}}, 0, 0)
    add(cc.PhysicsBody:createEdgeChain {{x = 200, y = 20}, {x = 480, y = 20}}, 0, 0)
    local ledge = add(cc.PhysicsBody:createBox {width = 280, height = 20}, 345, 90)
    ledge:setDynamic(false)
    ledge:setTag(2)
    local walker = add(cc.PhysicsBody:createCircle(10), 50, 31)
    local jumper = add(cc.PhysicsBody:createCircle(10), 420, 31)
    for _, body in ipairs {walker, jumper} do body:setGroup(-1) end
    local coins = {}
    for i, x in ipairs {150, 300, 318} do
        local coin = add(cc.PhysicsBody:createCircle(10), x, i == 1 and 70 or 31)
        coin:setTag(1)
        coin:setDynamic(false)
        coin:setCollisionBitmask(0)
        coins[i] = coin:getNode()
    end
    local isDown = false
    local downButton = {isHighlighted = function() return isDown end}
    local drop = io.open '../docs/physics.md':read '*a':match '```lua\n(listener:.-)```'
    try('physics.md', 'LEDGE', {scene = scene, body = walker, downButton = downButton}, drop)
    jumper:setVelocity {x = 0, y = 500}
    for _ = 1, 150 do
        walker:setVelocity {x = 100, y = walker:getVelocity().y}
        stage.step()
    end
    assert(math.abs(walker:getPosition().y - 110) < 1 and math.abs(jumper:getPosition().y - 110) < 1, 'not on the ledge')
    for i, coin in ipairs(coins) do assert((tolua.cast(coin, 'cc.Node') == nil) == (i == 1)) end
    isDown = true
    stage.steps(5)
    isDown = false
    stage.steps(60)
    assert(math.abs(walker:getPosition().y - 30) < 1 and math.abs(jumper:getPosition().y - 110) < 1, 'on the ledge')
    local lift = add(cc.PhysicsBody:createBox {width = 100, height = 20}, 420, 150)
    lift:setTag(2)
    lift:setMass(1e12)
    lift:setGravityEnable(false)
    lift:setRotationEnable(false)
    lift:setVelocity {x = 0, y = 130}
    jumper:getNode():setPosition(420, 171)
    jumper:setVelocity {x = 0, y = 130}
    stage.steps(60)
    assert(math.abs(jumper:getPosition().y - lift:getPosition().y - 20) < 1, 'not on the lift')
end

do   -- a conveyor belt moves older and newer crates and balls to the right
    local scene, add = startPhysics()
    local bodies, belt = {}
    for i = 1, 12 do
        if i == 7 then belt = add(cc.PhysicsBody:createBox {width = 900, height = 20}, 240, 20) end
        local body = i % 2 == 0 and cc.PhysicsBody:createBox {width = 16, height = 16} or cc.PhysicsBody:createCircle(8)
        bodies[i] = add(body, 20 * i, 38)
    end
    belt:setDynamic(false)
    try('physics.md', 'local belts', {scene = scene, belt = belt})
    stage.steps(120)
    for i, body in ipairs(bodies) do assert(body:getPosition().x > 20 * i + 30, 'left behind on the belt') end
end

do   -- a foot sensor counts the ground, also at its edge, but not coins
    local scene, add = startPhysics()
    local ground = add(cc.PhysicsBody:createBox {width = 100, height = 20}, 100, 20)
    local coin = add(cc.PhysicsBody:createCircle(10), 160, 120)
    coin:setCollisionBitmask(0)
    for _, each in ipairs {ground, coin} do each:setDynamic(false) end
    local body = add(cc.PhysicsBody:createCircle(20), 100, 51)
    body:setRotationEnable(false)
    local given = {scene = scene, body = body}
    local getCount = try('physics.md', 'local foot', given, 'return function() return grounds end')
    local function countAt(x, y)
        body:getNode():setPosition(x, y)
        body:setVelocity {x = 0, y = 0}
        stage.steps(3)
        return getCount()
    end
    assert(countAt(100, 51) == 1 and countAt(160, 135) == 0 and countAt(155, 51) == 1)
    ground:getNode():removeFromParent()
    stage.steps(2)
    assert(getCount() == 0)
end

do   -- a dialog above all scenes keeps touches from the scene until it is closed
    local scene, taps = cc.Scene:create(), 0
    director:replaceScene(scene)
    stage.step()
    local below = ccui.Layout:create()
    below:setSize(director:getWinSize())
    below:addTouchEventListener(function(_, event) if event == 2 then taps = taps + 1 end end)
    scene:addChild(below)
    local notice = try('games.md', 'setNotificationNode', {}, 'return notice')
    stage.step()
    stage.tap(100, 100)
    assert(director:getNotificationNode() == notice and taps == 0)
    stage.tap(470, 310)   -- its button
    assert(director:getNotificationNode() == nil and taps == 0)
    stage.tap(470, 310)
    assert(taps == 1)
    notice:release()
end

do   -- a sprite stays under a quick finger, and a tap buys the row of a list that isn't scrolled
    local scene, bought = cc.Scene:create(), {}
    director:replaceScene(scene)
    stage.step()
    local hero = cc.Sprite:create 'star.png'
    hero:setPosition(300, 100)
    scene:addChild(hero)
    try('games.md', 'getDelta', {scene = scene, hero = hero})
    stage.step()
    stage.touchBegan(310, 100)
    stage.touchMoved(330, 120)
    stage.touchEnded(410, 200)
    assert(hero:getPositionX() == 400 and hero:getPositionY() == 200)
    hero:removeFromParent()
    try('games.md', 'buy(i)', {scene = scene, buy = function(i) table.insert(bought, i) end})
    stage.steps(2)
    for _, x in ipairs {50, 200, 390} do stage.tap(x, 300) end   -- on the picture, on the text and beside them
    stage.touchBegan(200, 100)
    stage.touchMoved(200, 180)
    stage.touchEnded(200, 180)
    assert(table.concat(bought, ' ') == '3 3 3')
end

do   -- a text field saves the name when the player has finished
    local scene = cc.Scene:create()
    director:replaceScene(scene)
    stage.step()
    try('games.md', 'Your name', {scene = scene})
    stage.step()
    stage.tap(300, 310)   -- beside its letters
    stage.type 'Ann'
    stage.type '\n'
    stage.step()
    assert(cc.UserDefault:getInstance():getStringForKey 'name' == 'Ann')
end

do   -- a name in a URL keeps its characters
    local code = io.open '../docs/network.md':read '*a':match "`('%?name=' .-)`"
    local url = setfenv(loadstring('return ' .. code), {name = 'Jö & 1%'})()
    assert(url == '?name=J%C3%B6%20%26%201%25')
end

do   -- only a status such as 404 is a failure, whatever the server sends
    local scene, cases = cc.Scene:create(), {
        {'200 OK', '{"coins":5}', 5}, {'200 OK', '', 'none'}, {'200 OK', 'OK', 'none'}, {'200 OK', 'null', 'none'},
        {'201 Created', '{}', 'none'}, {'500 Error', '{}', 'failed'},
    }
    director:replaceScene(scene)
    stage.step()
    local ask = try('network.md', 'function ask', {scene = scene}, 'return ask')
    for _, case in ipairs(cases) do
        local status, body, expected = unpack(case)
        local begin, result = os.time()
        ask(server.publish('/score', 'HTTP/1.1 ' .. status .. '\r\n\r\n' .. body), '{}', function(reply)
            result = reply and (reply.coins or 'none') or 'failed'
        end)
        scene:stopAllActions()   -- the stage's 10 seconds are over before the reply arrives
        while not result and os.time() - begin < 60 do stage.step() end
        assert(result == expected, body)
    end
end

do   -- the identity of a report is the line of the error, without the values in its message
    local identities = {}
    local given = {print = function() end, _wreckwatch = {set_user_name = function() end}}
    function given._wreckwatch.post_script_error(identity) table.insert(identities, identity) end
    local report = try('services.md', 'post_script_error', given, 'return __G__TRACKBACK__')
    for _, fail in ipairs {error, function(message) assert(false, message) end} do
        for _, message in ipairs {'no hero 1', 'no hero at 12:30', {}} do
            xpcall(function() fail(message) end, report)
        end
    end
    for _, identity in ipairs(identities) do assert(identity:find 'docs%.lua:%d+$', identity) end
    assert(#identities == 6 and identities[1] == identities[2] and identities[1] == identities[3])
end

do   -- a socket connects again after each interruption, also in another scene, until the game disconnects it
    local sockets, Socket = {}, {}
    function Socket:registerScriptHandler(handler, event) self[event] = handler end
    function Socket:unregisterScriptHandler(event) self[event] = nil end
    function Socket:close() if self[2] then self[2]() end end
    function Socket.create() table.insert(sockets, setmetatable({}, {__index = Socket})) return sockets[#sockets] end
    local given = {cc = setmetatable({WebSocket = Socket}, {__index = cc})}
    local disconnect = try('network.md', 'function again', given, 'connect() return disconnect')
    for event = 2, 3 do
        sockets[event - 1][event]()
        director:replaceScene(cc.Scene:create())
        stage.steps(110)
        assert(#sockets == event - 1)
        stage.steps(200)
        assert(#sockets == event)
    end
    sockets[3][2]()
    disconnect()   -- while the connection is down
    stage.steps(310)
    assert(#sockets == 3)
end

do   -- a faulty update can't stop the loading screen, which gets the next one; a new release uses its own files
    local installed = files:getWritablePath() .. 'installed/'
    os.execute('mkdir -p "' .. installed .. 'src"')
    local function write(name, text)
        local file = io.open(installed .. name, 'w')
        file:write(text)
        file:close()
    end
    local function publish(path, content)
        server.publish(path, 'HTTP/1.1 200 OK\r\nContent-Length: ' .. #content .. '\r\n\r\n' .. content)
    end
    local function upload(release, version, name, content)
        publish('/' .. release .. '/game.zip', server.zipped(name, content))
        publish('/' .. release .. '/version', version)
    end

    local reported   -- the version in crash reports
    local given = {
        os = {getenv = function() return server.publish('', '') .. '/' end},
        _wreckwatch = {set_server_info = function(version) reported = version end},
    }
    local function start(release)   -- returns which game.lua the loading screen has started
        write('config.json', '{"version": "' .. release .. '"}')
        write('src/game.lua', 'started = "installed ' .. release .. '"')
        started, package.loaded['src.game'] = nil, nil
        files:setSearchPaths {installed}
        try('network.md', 'updates-', given, 'init()')
        local begin = os.time()
        while not started and os.time() - begin < 60 do stage.step() end
        return started
    end

    local paths = files:getSearchPaths()
    director.runWithScene = director.replaceScene
    assert(start '5' == 'installed 5' and reported == '')
    upload('5', 'one', 'src/game.lua', 'started = "faulty" error "a typing error"')
    assert(start '5' == 'faulty' and reported == 'one')
    upload('5', 'two', 'src/game.lua', 'started = "repaired"')
    assert(start '5' == 'repaired' and start '6' == 'installed 6')
    upload('6', 'one', 'src/other.lua', '')
    assert(start '6' == 'installed 6')
    upload('next', 'one', 'src/game.lua', 'started = "updated"')
    assert(start 'next' == 'installed next')
    publish('/5/version', ('x'):rep(1e6))   -- as without a network, no version is found
    assert(start '5' == 'repaired')
    director.runWithScene, started = run, nil
    files:setSearchPaths(paths)
end

do   -- libraries are found in their folder, and open files of the game
    local paths, game = files:getSearchPaths(), files:getWritablePath() .. 'game/'
    os.execute('mkdir -p "' .. game .. 'src/lib/i18n"')
    for name, text in pairs {
        ['src/lib/inspect.lua'] = 'return "inspect"',
        ['src/lib/i18n/init.lua'] = 'return {loadFile = dofile}',
        ['texts.lua'] = 'isLoaded = true',
    } do
        local file = io.open(game .. name, 'w')
        file:write(text)
        file:close()
    end
    files:setSearchPaths {game}
    assert(try('games.md', 'src/lib', {}, 'return inspect') == 'inspect' and isLoaded)
    files:setSearchPaths(paths)
    isLoaded = nil
end

do   -- after an error, a debugger finds the variables of the function that failed
    local debugger, found = {start = function() end}
    function debugger.pause()
        debug.sethook(function()
            debug.sethook()
            local level = 2
            while debug.getinfo(level, 'n').name ~= 'lose' do level = level + 1 end
            found = {debug.getlocal(level, 1)}
        end, 'l')
    end
    package.loaded['src.mobdebug'] = debugger
    __G__TRACKBACK__ = try('games.md', 'src.mobdebug', {print = function() end}, 'return __G__TRACKBACK__')
    local function lose()
        local lives = 3
        lives.count = 2
    end
    director:getRunningScene():runAction(cc.CallFunc:create(function() lose() end))
    stage.steps(2)
    assert(found[1] == 'lives' and found[2] == 3)
    __G__TRACKBACK__, package.loaded['src.mobdebug'] = nil, nil
end

do   -- a sprite sheet written by hand
    local sheet = files:getWritablePath() .. 'hero.plist'
    local file = io.open(sheet, 'w')
    file:write((io.open '../docs/games.md':read '*a':match '```xml\n(.-)```'))
    file:close()
    cc.SpriteFrameCache:getInstance():addSpriteFrames(sheet, 'star.png')
    for i = 1, 2 do
        local picture = cc.Sprite:createWithSpriteFrameName('run_' .. i .. '.png')
        assert(picture:getContentSize().width == 64 and picture:getTextureRect().x == 64 * (i - 1))
    end
    os.remove(sheet)
end

local numbers = io.open '../docs/api/numbers.md':read '*a'
for what, fields in pairs {
    ['`TTFConfig`'] = cc.Label:create():getTTFConfig(),
    ['font definition'] = cc.LabelTTF:create('', 'Sans', 20):getTextDefinition(),
} do
    for name in numbers:match('| ' .. what .. ' | `{(.-)}`'):gmatch '%a+' do
        assert(fields[name] ~= nil, what .. ' has no ' .. name)
        fields[name] = nil
    end
    assert(next(fields) == nil, what)
end

do   -- two quick taps on a button of a dialog count once
    local taps, given = 0, {scene = director:getRunningScene()}
    local newButton = try('games.md', 'local function newButton', given, 'return newButton')
    function given.newButton(title, x, y, onTap)
        return newButton(title, x, y, function()
            taps = taps + 1
            onTap()
        end)
    end
    local dialog = try('games.md', 'cc.FadeIn', given, 'return dialog')
    stage.steps(2)
    for _ = 1, 2 do
        stage.tap(240, 160 - 440 / 2 + 70)
        stage.steps(6)
    end
    stage.steps(20)
    assert(taps == 1 and not tolua.cast(dialog, 'cc.Node'))
end

do   -- a song starts together with the frames of its scene, which measure its time
    files:setFilenameLookupDictionary {['sound/song.ogg'] = 'sound/music.ogg'}
    local audio, scene = cc.SimpleAudioEngine:getInstance(), cc.Scene:create()
    local song, getTime = try('sound.md', 'audio:preloadMusic', {audio = audio, scene = scene}, [[
        return song, function() return time end
    ]])
    director:replaceScene(scene)
    stage.step()
    assert(not audio:isMusicPlaying())
    stage.step()
    assert(audio:isMusicPlaying() and getTime() == 0)
    stage.steps(60)
    song:pause()
    stage.steps(60)
    assert(math.abs(getTime() - 1) < 0.001)
    audio:stopMusic()
    files:setFilenameLookupDictionary {}
end

do   -- after the music has faded out, the next one has the full volume, also after a double tap
    local audio, scene = cc.SimpleAudioEngine:getInstance(), cc.Scene:create()
    director:replaceScene(scene)
    audio:playMusic('sound/music.ogg', true)
    local fadeOut = try('sound.md', 'local fade', {audio = audio}, 'return fadeOut')
    fadeOut(scene)
    stage.steps(30)
    assert(audio:isMusicPlaying() and math.abs(audio:getMusicVolume() - 0.5) < 0.11)
    fadeOut(scene)
    stage.steps(40)
    assert(not audio:isMusicPlaying() and audio:getMusicVolume() == 1)
end

scene, nextScene, node, enemy = director:getRunningScene(), cc.Scene:create(), cc.Node:create(), cc.Node:create()
hero, jump, score = cc.Node:create(), cc.JumpBy:create(0.1, {x = 0, y = 0}, 50, 1), 42
audio = cc.SimpleAudioEngine:getInstance()
x, y, coin, gem, sky, distance = 3, 4, cc.Node:create(), cc.Node:create(), cc.Sprite:create 'star.png', 300
index, node.angle, button = 0, 90, ccui.Button:create 'button.png'
for _, child in ipairs {node, enemy, hero, coin, gem, sky} do scene:addChild(child) end
gem:setPosition(5, 6)
files:setFilenameLookupDictionary {['questions.json'] = 'sparks.plist'}
stage.takeLog()
for calls in io.open '../docs/api/classes.md':read '*a':match '| %l+ | call |\n(.-)\n\n':gmatch '[^\n]+' do
    for call in calls:gmatch '`([^`]+:[^`]+)`' do assert(loadstring(call, call))() end
end
assert(not node:isVisible() and sprite:isFlippedX() and label:getString() == 'Bye' and bar:getPercent() == 40)
assert(settings:getIntegerForKey 'best' == 42 and coin:getPositionX() == 5 and #text > 0)
files:setFilenameLookupDictionary {}
local log = stage.takeLog()
assert(log == '', log)
