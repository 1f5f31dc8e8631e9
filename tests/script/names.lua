-- No call by a script can crash the engine. This test calls every function of the engine that scripts can use, mostly
-- with invalid arguments.

local ordered = {}     -- all classes, in the same order in every run
local functions = {}   -- of these classes: {path = 'cc.Node.addChild', name = 'addChild', class = cc.Node}
local kinds = {}       -- by class: the class itself and all that derive from it
for _, path in ipairs(stage.classes()) do
    local module, className = path:match '^(.*)%.(.*)$'
    local class, names = _G[module][className], {}
    if not kinds[class] then   -- H3D is listed twice
        ordered[#ordered + 1], kinds[class] = class, {}
        for name, member in pairs(class) do
            local isLua = class == _G and not name:find '^kmGL'   -- a function such as print
            if type(member) == 'function' and not isLua and not name:find '^__' then names[#names + 1] = name end
        end
    end
    table.sort(names)
    for _, name in ipairs(names) do
        functions[#functions + 1] = {path = path .. '.' .. name, name = name, class = class}
    end
end
assert(#functions > 3000)
for _, class in ipairs(ordered) do
    local above = class
    while kinds[above] do
        table.insert(kinds[above], class)
        above = getmetatable(above) and getmetatable(above).__index
    end
end

-- Calls with arguments of every kind, in every number, on objects of every kind.

local function cycle()
    local table = {}
    table[1], table.x, table.self = table, table, table
    return table
end
local function samples()
    local dead = cc.Node:create()
    stage.step()
    local node = cc.Node:create()
    stage.root:addChild(node)
    return {
        0, 1, -1, 0.5, 300, 1e99, -1e99, 0 / 0, '', 'x', '7', ('long'):rep(1000), true, false, {}, {1, 2, 3},
        {x = 1, y = 2, z = 3, width = 4, height = 5, r = 6, g = 7, b = 8, a = 9}, {x = 0 / 0, width = -1e99}, cycle(),
        function() end, dead, node, cc.Sprite:create(), cc.Scene:create(), cc.Texture2D:new(), cc.Touch:create(),
        cc.EventCustom:new 'x', cc.EventListenerCustom:create('x', print),
        cc.GLProgramState:create 'ShaderPositionColor', coroutine.create(function() end), io.stdout,
    }
end

-- These functions block the test, write files or end the game.
local skipped = {
    ['cc.Console.wait'] = true, ['cc.FileUtils.copyFileInAsset'] = true, ['cc.FileUtils.writeToFile'] = true,
    ['cc.Image.saveToFile'] = true, ['cc.Director.endToLua'] = true, ['cc.Director.popScene'] = true,
    ['cc.Director.popToSceneStackLevel'] = true, ['cc.GLViewProtocol.end'] = true,
}

-- These functions would look up any text as the name of a server.
for _, path in ipairs {'cc.XMLHttpRequest.send', 'cc.AssetsManager.checkUpdate', 'cc.AssetsManager.update'} do
    skipped[path] = true
end

local random = 1
local function pick(values)
    random = random * 16807 % 2147483647
    return values[random % #values + 1]
end

-- Most functions that create objects need arguments. `findRecipe` tries random ones until a call succeeds. A recipe is
-- the name of such a function, and a list of functions that return its arguments.
local ingredients = {
    function() return 2 end, function() return false end, function() return 'ShaderPositionColor' end,
    function() return {x = 1, y = 2, width = 3, height = 2, r = 255} end,
    function() return {{x = 0, y = 0}, {x = 0, y = 9}, {x = 9, y = 0}} end,
    function() return cc.Scene:create() end, function() return cc.Sprite:create() end,
    function() return cc.Sprite:create():getTexture() end, function() return cc.MoveBy:create(0.1, {x = 1}) end,
    function() return cc.Sprite:create():getSpriteFrame() end, function() return cc.Animation:create() end,
    function() return cc.PhysicsBody:createCircle(2) end,
    function() return ccs.Armature:create() end, function() return ccs.Bone:create 'x' end,
}
local function follow(class, recipe)
    local arguments = {}
    for i, ingredient in ipairs(recipe) do arguments[i] = ingredient() end
    local made, object = pcall(class[recipe.creator], class, unpack(arguments))
    if made and getmetatable(object) == class then return object end
end
local function findRecipe(class, creator)
    for length = 0, 7 do
        for _ = 1, 1 + 60 * math.min(length, 3) do
            local recipe, number, favourite = {creator = creator}, ingredients[1], pick(ingredients)
            for i = 1, length do recipe[i] = pick {number, favourite, pick(ingredients)} end
            if follow(class, recipe) then return recipe end
        end
    end
end

-- `findRecipe` can't guess the names of files, or the vertices of a mesh.
local function recipeOf(...)
    local recipe = {creator = 'create'}
    for i, value in ipairs {...} do recipe[i] = function() return value end end
    return recipe
end
local games = cc.FileUtils:getInstance():getSearchPaths()[1] .. '../../games/'
local knownRecipes = {
    [cc.Mesh] = recipeOf({0, 0, 0}, {}, {}, {0, 0, 0}),
    [cc.Sprite3D] = recipeOf(games .. 'skeleton/res/lighthouse.obj'),
    [sp.SkeletonAnimation] = recipeOf(games .. 'skeleton/res/walker.json', games .. 'skeleton/res/walker.atlas'),
}

local recipes, makeable = {}, {}
for _, class in ipairs(ordered) do
    recipes[class] = {knownRecipes[class]}
    for _, creator in ipairs {'getInstance', 'new', 'create', '_create', 'createWithTexture', 'construct'} do
        if rawget(class, creator) and class.__index then
            recipes[class][#recipes[class] + 1] = findRecipe(class, creator)
        end
    end
    if #recipes[class] > 0 then makeable[#makeable + 1] = class end
    stage.step()
end

local layoutFile = cc.FileUtils:getInstance():getSearchPaths()[1] .. '../../games/studio/res/ui/newer.json'

-- Joints get recipes here, because random arguments are rarely two bodies and the right number of points.
local function body() return cc.PhysicsBody:createCircle(2) end
local function point() return {x = pick {1, 2, 3}, y = random % 1000} end
for kind, points in pairs {Fixed = 1, Pin = 1, Limit = 2, Distance = 2, Spring = 2, Groove = 3, RotarySpring = 0,
    RotaryLimit = 0, Ratchet = 0, Gear = 0, Motor = 0} do
    local class, recipe = cc['PhysicsJoint' .. kind], {creator = 'construct', body, body}
    for _ = 1, points do recipe[#recipe + 1] = point end
    while not follow(class, recipe) do
        assert(#recipe < 6, kind)
        recipe[#recipe + 1] = ingredients[1]
    end
    recipes[class] = {recipe}
end

local function make(class)
    if class == ccs.ActionObject and pick {true, false} then   -- only actions from a file move anything
        stage.root:addChild(ccs.GUIReader:getInstance():widgetFromJsonFile(layoutFile))
        return ccs.ActionManagerEx:getInstance():playActionByName('newer.json', pick {'drop', 'roll'})
    end
    local object = #recipes[class] > 0 and follow(class, pick(recipes[class]))
    if not object then return end
    stage.root:addChild(object)
    if object.isDone then stage.root:runAction(object) end
    return object
end

local sceneFile = cc.FileUtils:getInstance():getSearchPaths()[1] .. '../../games/builder/res/fish'
-- The random calls use `living` as objects and as arguments, and `values` only as arguments.
local values, living
local function newRoot()
    stage.root = cc.Node:create()
    cc.Director:getInstance():getRunningScene():addChild(stage.root)
end
local function start()
    stage.step()   -- draws the objects as the calls have left them
    if not stage.root:isRunning() then   -- a call has removed it, or replaced its scene
        -- Otherwise, old roots would pile up in a scene that isn't running, and drawing would take longer each time.
        stage.root:removeFromParent()
        newRoot()
    end
    stage.root:stopAllActions()
    stage.root:removeAllChildren()
    local director = cc.Director:getInstance()
    director:startAnimation()
    -- Earlier calls may have set both to 300. Then each text takes hundreds of megabytes, and each menu item a tenth
    -- of a second.
    director:setContentScaleFactor(1)
    cc.MenuItemFont:setFontSize(32)
    values, living = samples(), {director:getConsole(), director:getOpenGLView()}
    living[#living + 1] = cc.Scene:createWithPhysics():getPhysicsWorld()
    local reader = cc.CCBProxy:create():createCCBReader()
    stage.root:addChild(reader:load(sceneFile))
    living[#living + 1], living[#living + 2] = reader, reader:getActionManager()
    for _ = 1, 60 do living[#living + 1] = make(pick(makeable)) end
end
local function findOrMake(class, name)
    for _ = 1, 40 do
        local object = pick(living)
        if object[name] == class[name] then return object end
    end
    for _ = 1, 5 do
        local object = make(pick(kinds[class]))
        if object then
            living[#living + 1] = object
            return object
        end
    end
    return class
end

newRoot()

-- The objects that describe a contact exist only while a listener is called, so call their functions there.
do
    values = samples()
    local scene, listener, tried = cc.Scene:createWithPhysics(), cc.EventListenerPhysicsContact:create(), {}
    local function try(...)
        for _, object in ipairs {...} do
            tried[getmetatable(object)] = true
            for name, f in pairs(getmetatable(object)) do
                if name:find '^[gs]et' then
                    f(object)
                    for _, value in ipairs(values) do f(object, value) end
                end
            end
        end
        return true
    end
    for phase = 53, 56 do listener:registerScriptHandler(try, phase) end
    scene:getEventDispatcher():addEventListenerWithSceneGraphPriority(listener, scene)
    for x = 0, 1 do
        local node = cc.Node:create()
        node:setPosition(x, 0)
        node:setPhysicsBody(body())
        node:getPhysicsBody():setContactTestBitmask(1)
        scene:addChild(node)
    end
    stage.root:addChild(scene)
    stage.steps(3)
    assert(tried[cc.PhysicsContact] and tried[cc.PhysicsContactPreSolve] and tried[cc.PhysicsContactPostSolve])
end

local called = 0
for _, entry in ipairs(functions) do
    if not skipped[entry.path] then
        if called % 10 == 0 then start() end
        called = called + 1
        local class, name = entry.class, entry.name
        local f = class[name]
        pcall(f)
        pcall(f, nil)
        for _, value in ipairs(values) do pcall(f, value) end
        for _ = 1, 30 do
            local arguments = {}
            for i = 1, pick {0, 1, 1, 2, 2, 3, 4, 5, 6, 7} do arguments[i] = pick(pick {values, living}) end
            local _, result = pcall(f, findOrMake(class, name), unpack(arguments))
            if type(result) == 'userdata' then living[#living + 1] = result end
        end
    end
end

local director = cc.Director:getInstance()
director:startAnimation()
local frames = director:getTotalFrames()
stage.steps(2)   -- the first step only starts the clock
assert(director:getTotalFrames() > frames)
