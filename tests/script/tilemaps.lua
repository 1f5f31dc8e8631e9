local text = [[
<map orientation="orthogonal" width="2" height="2" tilewidth="16" tileheight="16">
    <properties><property name="season" value="winter"/></properties>
    <tileset firstgid="1" name="ground" tilewidth="16" tileheight="16">
        <tile id="1"><properties><property name="kind" value="ice"/></properties></tile>
    </tileset>
    <layer name="floor" width="2" height="2"><data encoding="csv">1,2,2147483650,0</data></layer>
    <objectgroup name="things">
        <object name="door" x="16" y="0" width="16" height="16"/>
    </objectgroup>
</map>]]

local map = cc.TMXTiledMap:createWithXML(text, '')
cc.Director:getInstance():getRunningScene():addChild(map)
assert(map:getMapSize().width == 2 and map:getMapOrientation() == 0)
assert(map:getProperty('season') == 'winter' and map:getProperty('year') == nil)
assert(map:getPropertiesForGID(2).kind == 'ice')
assert(map:getLayer('sky') == nil and map:getObjectGroup('sky') == nil)

local layer = map:getLayer('floor')
assert(tolua.type(layer) == 'cc.TMXLayer')
assert(layer:getTileGIDAt({x = 1, y = 0}) == 2)
local gid, flags = layer:getTileGIDAt({x = 0, y = 1}, true)
assert(gid == 2 and flags == 2147483648)
layer:setTileGID(3, {x = 1, y = 1}, bit.bor(flags))   -- a negative number
gid, flags = layer:getTileGIDAt({x = 1, y = 1}, true)
assert(gid == 3 and flags == 2147483648)
layer:removeTileAt({x = 1, y = 1})
assert(layer:getTileAt({x = 1, y = 1}) == nil and layer:getTileAt({x = 5, y = 5}) == nil)
local sprite = layer:getTileAt({x = 1, y = 0})
assert(sprite:getPositionX() == 16 and sprite:getPositionY() == 16)

-- Functions for sprite batches have no effect on a layer.
layer:appendChild(sprite)
layer:insertQuadFromSprite(cc.Sprite:create(), 3)
layer:addSpriteWithoutQuad(cc.Sprite:create(), 3, 4)
layer:reorderBatch(true)
layer:addChild(cc.Sprite:create())
layer:removeChildAtIndex(0, true)
stage.step()
layer:setLayerSize({width = 1000, height = 1000})
layer:setTileGID(1, {x = 999, y = 999})
stage.step()

-- Collections are copied, both as arguments and as results.
local things = map:getObjectGroup('things')
local door = things:getObject('door')
assert(door.x == 16 and door.y == 16 and door.gid == nil)
assert(next(things:getObject('window')) == nil)
things:setObjects({{name = 'window'}})
assert(things:getObjects()[1].name == 'window')
things:setProperties({})
assert(next(things:getProperties()) == nil)

local info = cc.TMXMapInfo:new()
for _ = 1, 2 do assert(info:initWithXML(text, '') and not info:parseXMLFile 'missing.tmx') end
assert(#info:getLayers() == 1 and #info:getTilesets() == 1)
local own = cc.TMXLayer:create(info:getTilesets()[1], info:getLayers()[1], info)
own:releaseMap()
assert(own:getTileGIDAt({x = 1, y = 0}) == 0)
assert(own:initWithTilesetInfo(info:getTilesets()[1], info:getLayers()[1], info))
assert(own:getTileGIDAt({x = 1, y = 0}) == 2)
assert(info:getTilesets()[1] == info:getTilesets()[1])
assert(info:getTilesets()[1]:getRectForGID(1).width == 0)   -- the tileset's image isn't loaded
info:setLayers({cc.TMXLayerInfo:new()})
assert(#info:getLayers() == 1)
info:setParentGID(4)
assert(info:getParentGID() == 4)

assert(cc.TMXTiledMap:create('missing.tmx') == nil)
assert(cc.TileMapAtlas:create('missing.png', 'missing.tga', 8, 8) == nil)
assert(cc.TileMapAtlas:new():getTileAt({x = 0, y = 0}).r == 0)
