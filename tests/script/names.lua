-- Everything that scripts may call is there, and no call can bring the engine down. A line of names.txt is a class, its
-- base ("-" for none) and the names of its functions.

local classes, functions = {}, {}   -- by the path of the class, and by that of the function
for line in io.lines 'script/names.txt' do
    local words = line:gmatch '%S+'
    local path, base = words(), words()
    local module, name = path:match '^(.*)%.(.*)$'
    local class = module and _G[module][name] or _G[path]
    assert(class, path .. ' is missing')
    classes[path] = class
    if base ~= '-' then assert(getmetatable(class).__index == classes[base], path .. ' is no ' .. base) end
    for name in words do
        assert(type(class[name]) == 'function', path .. '.' .. name .. ' is missing')
        functions[path .. '.' .. name] = class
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
        cc.EventCustom:new 'x', cc.EventListenerCustom:create('x', print), cc.GLProgramState:create 'ShaderPositionColor',
        coroutine.create(function() end), io.stdout,
    }
end

-- What sleeps, writes files or ends the game does so only too well.
local skipped = {
    ['cc.Console.wait'] = true, ['cc.FileUtils.copyFileInAsset'] = true, ['cc.FileUtils.writeToFile'] = true,
    ['cc.Image.saveToFile'] = true, ['cc.Director.endToLua'] = true, ['cc.Director.popScene'] = true,
    ['cc.Director.popToSceneStackLevel'] = true, ['cc.GLViewProtocol.end'] = true,
}

local random = 1
local function pick(values)
    random = random * 16807 % 2147483647
    return values[random % #values + 1]
end

local function make(class)
    for _, maker in ipairs(pick {{'getInstance', 'new', 'create'}, {'create', 'new'}}) do
        local made, object = pcall(class[maker] or error, class)
        if made and object then
            pcall(stage.root.addChild, stage.root, object)
            return object
        end
    end
end

local makers, values, living = {}, nil, nil   -- `living` are objects of all classes, which meet in the calls
for _, class in pairs(classes) do makers[#makers + 1] = class end
local function start()
    stage.step()   -- draws what they have made of themselves
    stage.root:removeAllChildren()
    values, living = samples(), {}
    for _ = 1, 60 do living[#living + 1] = make(pick(makers)) end
end
local function findOrMake(class, name)
    for _ = 1, 20 do
        local object = pick(living)
        if object[name] then return object end
    end
    return make(class) or class
end

stage.root = cc.Node:create()
cc.Director:getInstance():getRunningScene():addChild(stage.root)
local called = 0
for path, class in pairs(functions) do
    if not skipped[path] then
        if called % 10 == 0 then start() end
        called = called + 1
        local name = path:match '[^.]*$'
        local f = class[name]
        pcall(f)
        pcall(f, nil)
        for _, value in ipairs(values) do pcall(f, value) end
        for _ = 1, 30 do
            local arguments = {}
            for i = 1, pick {0, 1, 1, 2, 2, 3, 4, 5, 6, 7} do arguments[i] = pick(pick {values, living}) end
            pcall(f, findOrMake(class, name), unpack(arguments))
        end
    end
end

local director = cc.Director:getInstance()
director:startAnimation()
local frames = director:getTotalFrames()
stage.steps(2)   -- the first only starts the clock
assert(director:getTotalFrames() > frames)
