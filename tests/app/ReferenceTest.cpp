#include "script/reference/Reference.h"
#include "app/Services.h"
#include "engine/file/FileUtils.h"
#include "script/host/LuaEngine.h"

#include <gtest/gtest.h>

#include <filesystem>

TEST(Reference, NamesWhatScriptsCanCall)
{
    cc::LuaEngine::getInstance();
    app::openServices();
    const auto page = std::filesystem::absolute("../docs/api/classes.md");
    const cc::Data written = cc::FileUtils::getInstance()->getDataFromFile(page);
    EXPECT_TRUE(written.text() == script::writeReference(".."))
        << "docs/api/classes.md is out of date. Write it with\n"
           "    tools/build reference && build/reference > docs/api/classes.md";
}
