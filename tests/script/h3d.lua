-- The functions of the 3D engine and its layer, with the files of the aquarium.

local function raises(message, f, ...)
    local ok, error = pcall(f, ...)
    assert(not ok and error:find(message, 1, true), tostring(error))
end
local function count(...) return select('#', ...) end
local function lastMessage()
    local last
    for level, _, text in H3D.getMessage do
        if level == 0 then return last end
        last = text
    end
end

local files = cc.FileUtils:getInstance()
files:addSearchPath(files:getSearchPaths()[1] .. '../../games/models')
H3D.clear()
local fishScene = H3D.addResource(1, 'fish/fish.scene.xml', 0)
local swimming = H3D.addResource(3, 'fish/swim.anim', 0)
assert(H3D.queryUnloadedResource(0) == fishScene)
assert(count(_h3d.load_resource()) == 0 and H3D.queryUnloadedResource(0) == 0)

-- A fish is dark without a light.

assert(cc.Layer3D:new():get_camera() == 0)
local layer = cc.Layer3D:create()
layer:setPosition(240, 160)
cc.Director:getInstance():getRunningScene():addChild(layer)
local world = layer:get_camera()
local camera = H3D.getNodeParent(world)
assert(H3D.getNodeParamstr(world, 1) == 'layer' and H3D.getNodeParamf(camera, 603, 0) == -240)
local fish = H3D.addNodes(world, fishScene)
stage.step()
local dark = stage.pixel(240, 160).r
assert(dark > 0 and dark < 60 and stage.pixel(10, 10).r == 0)
local light = H3D.addLightNode(world, 'sun', 0, 'LIGHTING', '')
H3D.setNodeTransform(light, 0, 0, 60, 0, 0, 0, 1, 1, 1)
stage.step()
assert(stage.pixel(240, 160).r > dark + 100)

assert(H3D.findNodes(fish, 'tail', 4) == 1)
local tail = H3D.getNodeFindResult(0)
H3D.setupModelAnimStage(fish, 0, swimming, 0, '', 0)
H3D.updateModel(fish, 3)
assert(math.abs(select(5, H3D.getNodeTransform(tail)) - 30 * math.sin(-3.6)) < 0.01)

assert(H3D.castRay(world, 1, 2, 100, 0, 0, -200, 0) == 1)
local isFound, mesh, distance, x, y, z = H3D.getCastRayResult(0)
assert(isFound and H3D.getNodeParent(mesh) == fish and math.abs(x + y + z + distance - 103) < 0.01)

-- Only numbers are values of an effect.

assert(H3D.addCustomEffect(fish, 0, 0, 'skipped', '1', {}, 0, 0, 0) and not H3D.addCustomEffect(camera, 0))
assert(lastMessage() ~= 'Invalid Breath Custom Data')
assert(H3D.addCustomEffect(fish, 0, 1) and lastMessage() == 'Invalid Breath Custom Data')

-- Conversion of arguments and results.

H3D.setNodeTransformMatrix(fish, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 7, 8, 9, 1)
H3D.setNodeReflection(fish, 0)   -- 0 is true in Lua
local matrices = {H3D.getNodeTransformMatrices(fish)}
assert(#matrices == 32 and matrices[1] == -1 and matrices[13] == 7 and matrices[16 + 15] == 9)
assert(count(H3D.getNodeTransformMatrices(0)) == 0 and lastMessage() == 'Invalid node handle in h3dGetNodeTransMats')
assert(count(H3D.getCameraProjectionMatrix(camera)) == 16 and count(H3D.getCameraProjectionMatrix()) == 0)
assert(count(H3D.getNodeAABB(0)) == 6 and H3D.getNodeParami(0, 0) == -2 ^ 31)

local code = H3D.addResource(5, 'code', 0)
H3D.addResource(5, 'code', 0)
assert(H3D.loadResource(code, 'short', 1e9) and lastMessage() == "Loading resource 'code' size:5")
assert(H3D.removeResource(code) == true and H3D.removeResource(code) == false and H3D.removeResource(0) == true)
H3DUtils.setResourcePath(7, ' pictures/')
assert(H3DUtils.getResourcePath(7) == 'pictures' and H3DUtils.getResourcePath(1) == '')

raises('lua call to H3D::release is not allowed ', H3D.release)
raises('lua binding not yet implemented', H3D.createTexture2D)
raises('custom effect must more than 1 arguments', H3D.addCustomEffect, fish)
raises('setNodeTransformMatrix requires a H3DNode and 16 float values! ', H3D.setNodeTransformMatrix, fish, 1)
raises('bad argument #3', H3D.setNodeFlags, fish, 1, true)
assert(H3D.getVersionString() == 'H3D 1.0.0 Beta5' and H3D.init(1, 1) and not H3D.checkExtension 'any')

-- Random calls with valid numbers on a scene that is drawn in between.

local seed = 1
local function random(from, to)
    seed = seed * 16807 % 2147483647
    return from + seed % (to - from + 1)
end
local odd = {0, 1, -1, 0.5, 2 ^ 31, 1e39, 0 / 0}
local function argument(at)
    local kind = random(1, at == 1 and 2 or 5)
    if kind <= 2 then return random(0, 24) end                     -- a handle
    if kind == 3 then return random(2, 9) * 100 + random(0, 14) end   -- a parameter
    return odd[random(1, kind == 4 and 2 or #odd)]
end
local names = {}
for name in pairs(H3D) do
    if name ~= 'clear' and name ~= 'removeSceneResource' and name ~= 'setShaderPreambles' then names[#names + 1] = name end
end
table.sort(names)
for _ = 1, 8 do
    H3D.clear()
    for option, value in pairs {[1] = 0, [6] = 1, [11] = 0, [12] = 0} do H3D.setOption(option, value) end
    layer = cc.Layer3D:create()
    cc.Director:getInstance():getRunningScene():addChild(layer)
    local scenes = {H3D.addResource(1, 'fish/fish.scene.xml', 0), H3D.addResource(1, 'bubbles/bubbles.scene.xml', 0)}
    swimming = H3D.addResource(3, 'fish/swim.anim', 0)
    _h3d.load_resource()
    for _ = 1, 10 do
        H3D.setupModelAnimStage(H3D.addNodes(layer:get_camera(), scenes[random(1, 2)]), 0, swimming, 0, '', 0)
        for _ = 1, 300 do
            local name, arguments = names[random(1, #names)], {}
            for at = 1, 10 do arguments[at] = argument(at) end
            if name ~= 'setOption' or arguments[1] ~= 12 then pcall(H3D[name], unpack(arguments)) end
        end
        stage.step()
    end
end
H3D.clear()
