// Prints docs/api/classes.md: tools/build reference && ${BUILD:-build}/reference > docs/api/classes.md
#include "script/reference/Reference.h"
#include "app/Services.h"
#include "script/host/LuaEngine.h"

#include <iostream>

int main()
{
    cc::LuaEngine::getInstance();   // opens the engine's classes
    app::openServices();
    std::cout << script::writeReference(".");
}
