-- Scripts draw into textures, and with OpenGL.

local scene = cc.Director:getInstance():getRunningScene()
local function nothing(...) return select('#', ...) == 0 end
local function fails(text, f, ...)
    local called, message = pcall(f, ...)
    assert(not called and message:find(text, 1, true), message)
end
local red = {r = 255, g = 0, b = 0, a = 255}
local function isRed(x, y)
    local pixel = stage.pixel(x, y)
    return pixel.r > 250 and pixel.g == 0
end

-- The script owns an image of a texture until it releases it.
local texture = cc.RenderTexture:create(20, 20)
scene:addChild(texture)
texture:setPosition(100, 100)
assert(nothing(texture:beginWithClear(1, 0, 0)))
texture:beginWithClear(0, 0, 1, 1)
cc.LayerColor:create(red, 10, 20):visit()
texture['end'](texture)
stage.step()
assert(isRed(95, 100) and not isRed(105, 100))
local image = texture:newImage()
stage.step()
assert(image:getWidth() == 20 and image:getReferenceCount() == 1)
image:release()
assert(nothing(image:getWidth()))
assert(cc.RenderTexture:create(0, 0) == nil and cc.RenderTexture:new():newImage() == nil)
texture = cc.RenderTexture:new()
assert(texture:initWithWidthAndHeight(8, 8, 2) and texture:getSprite():getContentSize().width == 8)
assert(texture:getChildren()[1] == texture:getSprite())

-- The rows of the image have no gaps, whatever alignment the script has set in OpenGL.
texture = cc.RenderTexture:create(3, 3)
texture:clear(1, 0, 0, 1)
texture:retain()
stage.step()
gl.pixelStorei(0x0D05, 8)
local copy = cc.Texture2D:new()
assert(copy:initWithImage(texture:newImage():autorelease()))
texture:release()
copy:setAliasTexParameters()
local shown = cc.Sprite:createWithTexture(copy)
shown:setScale(10)
shown:setPosition(300, 100)
scene:addChild(shown)
stage.step()
for x = 288, 312, 12 do assert(isRed(x, 88) and isRed(x, 100) and isRed(x, 112)) end

-- A node that is drawn by a function.
local node = cc.GLNode:create()
node:setPosition(200, 100)
scene:addChild(node)
local transform, isUpdated
node:registerScriptDrawHandler(function(...)
    transform, isUpdated = ...
    kmGLPushMatrix()
    kmGLLoadMatrix(transform)
    cc.DrawPrimitives.drawSolidRect({x = 0, y = 0}, {x = 20, y = 20}, {r = 1, a = 1})
    kmGLPopMatrix()
end)
stage.step()
assert(isRed(210, 110) and #transform == 16 and transform[13] == 200 and isUpdated == true)
node:unregisterScriptDrawHandler()
stage.step()
assert(not isRed(210, 110))

fails("error in function 'ccDrawPoly'.", cc.DrawPrimitives.drawPoly, {})
fails("error in function 'drawPoints'.", cc.DrawPrimitives.drawPoints, {{x = 1}, {x = 2}}, 3)
fails("error in function 'registerScriptDrawHandler'.", node.registerScriptDrawHandler, node, nil)
cc.DrawPrimitives.drawPoints({'not read'}, 0)
cc.DrawPrimitives.drawCatmullRom({}, 5)

local drawing = cc.DrawNode:create()
scene:addChild(drawing)
drawing:drawPolygon({{x = 0, y = 0}, {x = 20, y = 0}, {x = 20, y = 20}, {x = 0, y = 20}}, 4, {r = 1, a = 1}, 0, {})
stage.step()
assert(isRed(10, 10))

-- The last argument is a texture or a file name.
assert(not cc.MotionStreak:create(1, 1, 1, red, 'nowhere.png'):getTexture())
assert(cc.MotionStreak:create(1, 1, 1, red, cc.Sprite:create():getTexture()):getTexture())
