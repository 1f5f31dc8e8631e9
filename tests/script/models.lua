local files = cc.FileUtils:getInstance()
files:setSearchPaths {files:getSearchPaths()[1] .. '../../games/skeleton/res/'}

local model = cc.Sprite3D:create 'lighthouse.obj'
cc.Director:getInstance():getRunningScene():addChild(model)
model:setPosition(240, 100)
model:setScale(40)
local function brightness()
    stage.step()
    return stage.pixel(240, 200).r
end
local painted = brightness()
assert(painted > 100 and painted < 255)
model:setTexture(nil)
assert(brightness() == 255)
model:setTexture 'lighthouse.png'
assert(brightness() == painted)
assert(model:getBlendFunc().src == 770)
model:setBlendFunc {src = 0, dst = 1}
assert(brightness() == 0)
assert(model:getMesh() == cc.Sprite3D:create('lighthouse.obj', 'walker.png'):getMesh())
assert(cc.Sprite3D:create 'missing.obj' == nil)

local three = {0, 0, 0, 1, 0, 0, 0, 1, 0}
local mesh = cc.Mesh:create(three, three, {0, 0, 1, 0, 0, 1}, {0, 1, 2})
assert(mesh:getMeshVertexAttribCount() == 3 and mesh:getVertexSizeInBytes() == 32 and mesh:getIndexCount() == 3)
local normal = mesh:getMeshVertexAttribute(1)
assert(normal.size == 3 and normal.type == 5126 and normal.vertexAttrib == 3 and normal.attribSizeBytes == 12)
assert(mesh:getMeshVertexAttribute(3) == nil and mesh:getMeshVertexAttribute(-1) == nil)
assert(mesh:hasVertexAttrib(2) and not mesh:hasVertexAttrib(1))
assert(cc.Mesh:create({0, 0}, {}, {}, {}) == nil)
assert(cc.Mesh:create(three, {0, 0, 1}, {}, {}) == nil)
assert(cc.Mesh:create(three, {}, {}, {0, 1, 3}) == nil)
