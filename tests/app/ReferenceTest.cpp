#include "script/api/Reference.h"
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
    EXPECT_TRUE(written.text() == script::writeReference())
        << "Out of date: the head of tools/reference.cpp says how to write it.";
}
