-- The older controls, all in one window.

cc.FileUtils:getInstance():addSearchPath '../widgets/res'   -- for its pictures
local director = cc.Director:getInstance()
director:setProjection(0)   -- flat: a pixel of a picture is a pixel of the window

local scene = cc.Scene:create()
scene:addChild(cc.LayerColor:create {r = 214, g = 226, b = 238, a = 255})
for _, part in ipairs {'values', 'colors', 'lists'} do require('src.' .. part)(scene) end
director:runWithScene(scene)
