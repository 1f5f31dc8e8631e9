#include "script/reference/Reference.h"
#include "app/Services.h"
#include "engine/file/FileUtils.h"
#include "script/host/LuaEngine.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <sstream>

namespace {

/// The text before the first class, and all classes with their bases and functions, without comments. A changed comment
/// in a header is no reason to fail: it appears on the page when that is generated again.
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

}

TEST(Reference, NamesWhatScriptsCanCall)
{
    cc::LuaEngine::getInstance();
    app::openServices();
    const auto page = std::filesystem::absolute("../docs/api/classes.md");
    const cc::Data written = cc::FileUtils::getInstance()->getDataFromFile(page);
    EXPECT_TRUE(withoutComments(std::string(written.text())) == withoutComments(script::writeReference("..")))
        << "docs/api/classes.md is out of date. Change its text in docs/api/guide.md, and write the page with\n"
           "    tools/build reference && ${BUILD:-build}/reference > docs/api/classes.md";
}
