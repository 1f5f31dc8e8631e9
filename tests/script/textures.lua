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
