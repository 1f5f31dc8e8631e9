#pragma once

#include "engine/base/ScriptEngine.h"

#include <functional>
#include <vector>

/// Replaces the script engine from its creation until the end of the test.
class FakeScriptEngine {
public:
    explicit FakeScriptEngine(cc::ScriptType type = cc::kScriptTypeLua)
    {
        auto engine = std::make_unique<Protocol>(*this, type);
        cc::ScriptEngineManager::getInstance()->setScriptEngine(std::move(engine));
    }
    ~FakeScriptEngine() { cc::ScriptEngineManager::getInstance()->setScriptEngine(nullptr); }

    std::function<int(const cc::ScriptEvent&)> onEvent = [](auto&) { return 0; };
    std::vector<cc::ScriptObject*> removedObjects;

private:
    struct Protocol : cc::ScriptEngineProtocol {
        Protocol(FakeScriptEngine& fake, cc::ScriptType type) : fake(fake), type(type) {}

        cc::ScriptType getScriptType() const override { return type; }
        void removeScriptObjectByObject(cc::ScriptObject* object) override { fake.removedObjects.push_back(object); }
        void removeScriptHandler(int) override {}
        int reallocateScriptHandler(int handler) override { return handler; }
        int executeString(const char*) override { return 0; }
        int executeScriptFile(const char*) override { return 0; }
        int executeGlobalFunction(const char*) override { return 0; }
        int sendEvent(const cc::ScriptEvent& event) override { return fake.onEvent(event); }
        bool handlesEvents(const cc::Ref&, int) const override { return false; }
        bool handleAssert(const char*) override { return false; }
        bool parseConfig(ConfigType, const std::string&) override { return false; }

        FakeScriptEngine& fake;
        cc::ScriptType type;
    };
};
