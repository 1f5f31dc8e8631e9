#include "engine/base/ScriptEngine.h"
#include "tests/base/FakeScriptEngine.h"

#include <gtest/gtest.h>

namespace cc {

TEST(ScriptEngine, IsNotifiedWhenAScriptObjectIsDestroyed)
{
    FakeScriptEngine engine;
    {
        const Ref unseen;
    }
    EXPECT_TRUE(engine.removedObjects.empty());
    const ScriptObject* seen;
    {
        const Ref object;
        object._scriptID = 1;
        const Ref copy = object;   // the copy has no script ID, so the engine isn't notified
        seen = &object;
    }
    EXPECT_EQ(engine.removedObjects, std::vector{const_cast<ScriptObject*>(seen)});
}

TEST(ScriptEngine, IsNotifiedOfAllDestroyedObjectsIfItMirrorsThem)
{
    FakeScriptEngine engine(kScriptTypeMirrored);
    {
        const Ref unseen;
    }
    EXPECT_EQ(engine.removedObjects.size(), 1u);
}

TEST(ScriptEngine, EventsReturnZeroWithoutAnEngine)
{
    EXPECT_EQ(sendScriptEvent(SchedulerScriptData{1, 0}), 0);
    FakeScriptEngine engine;
    engine.onEvent = [](auto& event) { return std::get<SchedulerScriptData>(event).handler; };
    EXPECT_EQ(sendScriptEvent(SchedulerScriptData{5, 0}), 5);
}

}
