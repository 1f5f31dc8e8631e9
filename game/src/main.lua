-- Little Comet: it circles a planet, a tap lets it fly off, and the next planet catches it. Or not.

local director = cc.Director:getInstance()
local FIXED_HEIGHT, FIXED_WIDTH = 3, 4

function init()
    -- Every screen shows at least 640 x 960 units.
    local view = director:getOpenGLView()
    local frame = view:getFrameSize()
    view:setDesignResolutionSize(640, 960, frame.width / frame.height > 640 / 960 and FIXED_HEIGHT or FIXED_WIDTH)

    -- Pictures are drawn at twice that size. Shrunk too far they are ragged, so small windows take the copies in res/small.
    local isSmall = math.min(frame.width / 640, frame.height / 960) < 0.75
    if isSmall then cc.FileUtils:getInstance():setSearchResolutionsOrder {'small'} end
    director:setContentScaleFactor(isSmall and 1 or 2)

    local title = require 'src.title'()
    title:runAction(cc.CallFunc:create(require 'src.sound'.followSettings))   -- with the second frame
    director:runWithScene(title)
end
