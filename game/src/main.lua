-- Little Comet: a comet circles a planet. A tap lets it fly off. If the player aims well, the next planet catches it.

local director = cc.Director:getInstance()
local FIXED_HEIGHT, FIXED_WIDTH = 3, 4

function init()
    -- Every screen shows at least 640 x 960 points.
    local view = director:getOpenGLView()
    local frame = view:getFrameSize()
    view:setDesignResolutionSize(640, 960, frame.width / frame.height > 640 / 960 and FIXED_HEIGHT or FIXED_WIDTH)

    -- The images have two pixels per point. They look ragged if they are scaled down too far, so small windows use the
    -- smaller copies in res/small.
    local isSmall = math.min(frame.width / 640, frame.height / 960) < 0.75
    if isSmall then cc.FileUtils:getInstance():setSearchResolutionsOrder {'small'} end
    director:setContentScaleFactor(isSmall and 1 or 2)

    math.randomseed(os.time())   -- otherwise every game has the same planets
    local title = require('src.title')()
    -- Actions start in the second frame, so loading the sounds doesn't delay the first one.
    title:runAction(cc.CallFunc:create(require('src.sound').followSettings))
    director:runWithScene(title)
end
