#include "app/Services.h"
#include "engine/file/FileUtils.h"
#include "script/host/LuaEngine.h"
#include "script/reference/Definitions.h"
#include "script/reference/Page.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <sstream>

// A changed comment in a header is no reason to fail: it appears in both files when they are written again.

namespace {

/// The text before the first class, and all classes with their bases and functions, without comments.
std::string withoutComments(const std::string& page)
{
    std::istringstream lines(page);
    std::string kept = page.substr(0, page.find("\n### ")), line;
    for (bool isCode = false; std::getline(lines, line);) {
        if (line == "```") isCode = !isCode;
        else if (isCode || line.starts_with("#")) kept += line.substr(0, line.find("   --")) + "\n";
        else if (const auto base = line.rfind("Based on ["); base != line.npos) kept += line.substr(base) + "\n";
    }
    return kept;
}

/// The Lua code, and the types of arguments and results.
std::string withoutHelp(const std::string& definitions)
{
    std::istringstream lines(definitions);
    std::string kept, line;
    while (std::getline(lines, line))
        if (!line.starts_with("---") || line.starts_with("---@")) kept += line.substr(0, line.find(" # ")) + "\n";
    return kept;
}

std::string read(const char* file)
{
    return std::string(cc::FileUtils::getInstance()->getDataFromFile(std::filesystem::absolute(file)).text());
}

}

TEST(Reference, MatchesTheFunctionsOfScripts)
{
    cc::LuaEngine::getInstance();
    app::openServices();
    const script::Api api("..");
    const std::string definitions = script::writeDefinitions(api);
    EXPECT_TRUE(withoutComments(read("../docs/api/classes.md")) ==
                    withoutComments(script::writePage(api, "../docs/api/guide.md")) &&
                withoutHelp(read("../docs/api/definitions.lua")) == withoutHelp(definitions))
        << "docs/api/ is out of date. Change the text of classes.md in guide.md, and write the files with\n"
           "    tools/build reference && ${BUILD:-build}/reference";
    lua_State* L = script::mainState();
    EXPECT_EQ(0, luaL_loadstring(L, definitions.c_str())) << lua_tostring(L, -1);
    lua_pop(L, 1);
}
