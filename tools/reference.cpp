// Prints docs/api/classes.md: tools/build reference && build/reference > docs/api/classes.md
#include "script/api/Reference.h"
#include "script/host/LuaEngine.h"

#include <iostream>

int main()
{
    cc::LuaEngine::getInstance();   // opens the classes, whose names the page needs
    std::cout << script::writeReference();
}
