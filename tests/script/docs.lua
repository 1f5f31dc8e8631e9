-- The examples in docs/ compile, and name only what there is. So does its list of what tables hold.

local methods = {}
for _, module in ipairs {cc, ccui, ccs, sp, {getmetatable(io.stdout).__index, string}} do   -- the last are Lua's own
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
