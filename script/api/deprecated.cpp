// Global classes and functions of the older interface. They raise errors for invalid arguments.
#include "engine/base/LegacyContainers.h"
#include "engine/scene/director/LegacyMatrix.h"
#include "script/api/api.h"
#include "script/host/values.h"

namespace script {

using namespace cc;
using std::string;
using CCArray = __Array;
using CCString = __String;

namespace {

using Index = unsigned;   // a negative number counts as 0

/// If `release` is false, the script gets the array's reference to the object.
void handOver(Ref* object, bool release)
{
    if (object && !release) ++ownedReferences(*object);
}
void removeObjectAtIndex(CCArray& self, std::ptrdiff_t index, bool release = true)
{
    handOver(self.getObjectAtIndex(index), release);
    self.removeObjectAtIndex(index, release);
}
void removeLastObject(CCArray& self, bool release = true) { removeObjectAtIndex(self, self.count() - 1, release); }
void removeObject(CCArray& self, Ref* object, bool release = true)
{
    removeObjectAtIndex(self, self.getIndexOfObject(object), release);
}
void replaceObjectAtIndex(CCArray& self, std::ptrdiff_t index, Ref* object, bool release = true)
{
    handOver(self.getObjectAtIndex(index), release);
    self.replaceObjectAtIndex(index, object, release);
}

/// A matrix whose elements must all be numbers.
struct Numbers : Mat4 {};
bool take(Lua& lua, int at, Numbers& out)
{
    std::vector<float> numbers;
    return take(lua, at, numbers) && numbers.size() == lua_objlen(lua.state, at) &&
           take(lua, at, static_cast<Mat4&>(out));
}

/// Creates a point, a rectangle or a size from numbers. The first argument is the class itself.
template<class Record, class... Numbers> constexpr Function makes()
{
    return Function(
        "new", function([](Any, auto&... numbers) { return Record(numbers...); }, with<Any, Numbers...>, with<Any>));
}

}

const Classes deprecated = {
    TABLE(CCPoint, makes<Vec2, float, float>()).raising(),
    TABLE(CCRect, makes<Rect, float, float, float, float>()).raising(),
    TABLE(CCSize, makes<Size, float, float>()).raising(),

    CLASS(CCArray, void,
        PLAIN(create, createWithObject, createWithArray, createWithCapacity, createWithContentsOfFile, count, capacity,
            isEqualToArray, containsObject, addObject, addObjectsFromArray, removeObjectsInArray, removeAllObjects,
            fastRemoveObject, exchangeObject, reverseObjects, reduceMemoryFootprint),
        FN(insertObject, with<Ref*, Index>), FN(fastRemoveObjectAtIndex, with<Index>),
        FN(exchangeObjectAtIndex, with<Index, Index>),
        {"indexOfObject", [](CCArray& self, Ref* object) { return unsigned(self.getIndexOfObject(object)); }},
        {"objectAtIndex", [](CCArray& self, Index index) { return self.getObjectAtIndex(index); }},
        {"lastObject", calls<&T::getLastObject>}, {"randomObject", calls<&T::getRandomObject>},
        {"removeLastObject", method<T>([](auto&... a) { removeLastObject(a...); }, with<>, with<bool>)},
        {"removeObject", method<T>([](auto&... a) { removeObject(a...); }, with<Ref*>, with<Ref*, bool>)},
        {"removeObjectAtIndex",
            method<T>([](auto&... a) { removeObjectAtIndex(a...); }, with<Index>, with<Index, bool>)},
        {"replaceObjectAtIndex",
            method<T>([](auto&... a) { replaceObjectAtIndex(a...); }, with<Index, Ref*>, with<Index, Ref*, bool>)})
        .raising(),

    CLASS(CCString, Ref,
        PLAIN(intValue, uintValue, floatValue, doubleValue, boolValue, getCString, length, compare,
            createWithContentsOfFile),
        STATIC(create, with<const char*>),   // up to the first zero byte
        {"createWithData",
            [](std::span<const std::uint8_t> data, unsigned length) {
                return CCString::createWithData(data.data(), std::min<std::size_t>(length, data.size()));
            }},
        Function("isEqual", [](CCString& self, Ref* other) { return other && self.isEqual(other); }).orNil())
        .raising(),

    TABLE(_G, {"kmGLPushMatrix", calls<kmGLPushMatrix>}, {"kmGLPopMatrix", calls<kmGLPopMatrix>},
        {"kmGLTranslatef", calls<kmGLTranslatef>}, {"kmGLLoadMatrix", [](const Numbers& m) { kmGLLoadMatrix(&m); }})
        .raising(),
};

/// Lets scripts create these values by calling the class, such as CCPoint(1, 2).
const std::string_view deprecatedInLua = R"lua(
for _, class in ipairs {CCPoint, CCRect, CCSize} do
    class.new_local = class.new
    setmetatable(class, {__call = class.new})
end
)lua";

}
