-- A loading screen gets a reply for each image, even if it can't be loaded.

local cache = cc.Director:getInstance():getTextureCache()
local names = {'rgb.png', 'baseline.jpg', 'cmyk.jpg', 'missing.png'}   -- the last one doesn't exist
local answers, textures = 0, 0
for i = 1, 100 do
    cache:addImageAsync('../../image/files/' .. names[i % 4 + 1], function(texture)
        answers = answers + 1
        if texture and texture:getPixelsWide() == 16 then textures = textures + 1 end
    end)
end
local start = os.time()
while answers < 100 and os.time() < start + 20 do stage.step() end
assert(answers == 100 and textures == 75)

-- A cache that is destroyed drops its requests.
cc.TextureCache:new():addImageAsync('missing.png', function() answers = answers + 1 end)
stage.steps(3)

-- A lawn repeats a small picture, here with mipmaps.
local LINEAR, LINEAR_MIPMAP_NEAREST, REPEAT = 0x2601, 0x2701, 0x2901
local lawn = cc.Sprite:create('../../image/files/rgb.png', {width = 32, height = 32})
lawn:setPosition(16, 16)
lawn:getTexture():generateMipmap()
lawn:getTexture():setTexParameters(LINEAR_MIPMAP_NEAREST, LINEAR, REPEAT, REPEAT)
cc.Director:getInstance():getRunningScene():addChild(lawn)
stage.step()
local pixel = stage.pixel(20, 28)
assert(pixel.r == 255 and pixel.g == 0)   -- red, as at (4, 28)
