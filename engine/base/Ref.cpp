#include "engine/base/Ref.h"

#include "engine/base/AutoreleasePool.h"
#include "engine/base/ScriptEngine.h"

namespace cc {

std::atomic<unsigned> Ref::uObjectCount = 0;

ScriptObject::~ScriptObject()
{
    auto* engine = ScriptEngineManager::getInstance()->getScriptEngine();
    if (engine && (_scriptID != 0 || engine->getScriptType() == kScriptTypeMirrored))
        engine->removeScriptObjectByObject(this);
}

Ref* Ref::autorelease()
{
    PoolManager::getInstance()->getCurrentPool()->addObject(this);
    return this;
}

std::weak_ptr<void> Ref::watchLife() const
{
    if (!_life) _life = std::make_shared<char>();
    return _life;
}

}
