-- The globals of the older interface. They raise errors for invalid arguments.

local function fails(text, f, ...)
    local called, message = pcall(f, ...)
    assert(not called and message:find(text, 1, true), message)
end

local point = CCPoint(10, 20)
assert(point.x == 10 and point.y == 20 and CCPoint:new().x == 0 and CCSize:new_local(3, 4).height == 4)
assert(CCRect(1, 2, 3, 4).width == 3)
fails("error in function 'new'.", CCPoint.new, CCPoint, 1)
fails("argument #3 is 'table'; 'number' expected", CCPoint.new, CCPoint, 1, {})

local text = CCString:create 'abc\0def'
assert(text:length() == 3 and text:compare 'abc' == 0 and text:getCString() == 'abc' and text:retain() == nil)
assert(text:isEqual(CCString:create 'abc') and not text:isEqual(nil))
assert(CCString:createWithData('abc', 1000):length() == 3)
fails("invalid 'self' in function 'length'", text.length, nil)

local a, b = cc.Sprite:create(), cc.Node:create()
local array = CCArray:createWithObject(a)
array:addObject(b)
assert(array:count() == 2 and array:objectAtIndex(0) == a and array:objectAtIndex(-1) == a and array:lastObject() == b)
assert(array:indexOfObject(text) == 4294967295 and array:objectAtIndex(7) == nil and array.retain == nil)
fails("error in function 'create'.", CCArray.create)
fails("error in function 'addObject'.", array.addObject, array, nil)

-- If the last argument is false, the script takes over the array's reference to the object.
array:removeObjectAtIndex(0, false)
array:removeObject(b)
array = nil
stage.step()
assert(a:getReferenceCount() == 1 and b:getTag() == nil)
a:release()
assert(a:getTag() == nil)

kmGLPushMatrix()
kmGLTranslatef(10, 20, 0)
assert(cc.Director:getInstance():getMatrix(0)[13] == 10)
kmGLLoadMatrix {}
assert(cc.Director:getInstance():getMatrix(0)[13] == 0)
kmGLPopMatrix()
fails("error in function 'kmGLLoadMatrix'.", kmGLLoadMatrix, {true})

local node = cc.Node:create()
assert(tolua.cast(node, 'CCNode') == node and tolua.cast(node, 'Sprite') == node and tolua.cast(node, 'CC') == nil)
assert(tolua.cast(5, 'cc.Node') == nil and select('#', tolua.cast(nil, 'cc.Node')) == 1)
