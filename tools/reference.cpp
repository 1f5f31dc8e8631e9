// Writes docs/api/classes.md and docs/api/definitions.lua. Run it in the project's root.
#include "app/Services.h"
#include "script/host/LuaEngine.h"
#include "script/reference/Definitions.h"
#include "script/reference/Page.h"

#include <fstream>

int main()
{
    cc::LuaEngine::getInstance();   // opens the engine's classes
    app::openServices();
    const script::Api api(".");
    const std::string page = script::writePage(api, "docs/api/guide.md"), definitions = script::writeDefinitions(api);
    std::ofstream("docs/api/classes.md") << page;
    std::ofstream("docs/api/definitions.lua") << definitions;
}
