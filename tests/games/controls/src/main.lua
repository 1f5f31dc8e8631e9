-- Shows the controls of the namespace `cc`, which are older than the widgets.

cc.FileUtils:getInstance():addSearchPath '../widgets/res'   -- for the images of that game
local director = cc.Director:getInstance()
director:setProjection(0)   -- orthographic, so that a pixel of an image covers exactly one pixel of the window

local scene = cc.Scene:create()
scene:addChild(cc.LayerColor:create {r = 214, g = 226, b = 238, a = 255})
for _, part in ipairs {'values', 'colors', 'lists'} do require('src.' .. part)(scene) end
director:runWithScene(scene)
