#pragma once

#include "engine/builder/CCBReader.h"
#include "engine/builder/NodeLoaderLibrary.h"
#include "engine/file/FileUtils.h"
#include "tests/builder/SceneWriter.h"
#include "tests/image/Pictures.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using enum ccb::PropertyType;

/// A stage, a reader and a folder for scene files. The images of "sheet.plist" and some fonts are available.
class BuilderTest : public testing::Test {
protected:
    BuilderTest()
    {
        const auto tests = std::filesystem::current_path();
        cc::FileUtils::getInstance()->setSearchPaths({folder.path(), tests / "scene/files", tests / "games/text/res"});
    }
    ~BuilderTest() override { ccb::CCBReader::setResolutionScale(1); }

    void save(const std::string& name, const test::SceneFile& scene) { folder.write(name + ".ccbi", write(scene)); }

    /// Reads a scene for a parent of 200 x 100 points.
    cc::Node* read(const std::string& bytes, cc::Ref* owner = nullptr)
    {
        const cc::Data data({reinterpret_cast<const std::uint8_t*>(bytes.data()), bytes.size()});
        return reader->readNodeGraphFromData(data, owner, {200, 100});
    }
    cc::Node* read(const test::SceneFile& scene, cc::Ref* owner = nullptr) { return read(write(scene), owner); }

    template<class T = cc::Node> T* make(const std::string& className, const std::vector<test::Property>& properties)
    {
        return dynamic_cast<T*>(read(test::SceneFile{{className, properties}}));
    }

    static ccb::CCBAnimationManager* managerOf(cc::Node* root)
    {
        return dynamic_cast<ccb::CCBAnimationManager*>(root->getUserObject());
    }
    static test::Record embed(const std::string& file) { return {"CCBFile", {{CCB_FILE, "ccbFile", {file}}}}; }

    /// Returns the log lines since the last call.
    std::string takeLog()
    {
        std::string text;
        for (const std::string& line : std::exchange(log.lines, {})) text += line;
        return text;
    }
    testing::AssertionResult hasLogged(const std::string& part)
    {
        const std::string text = takeLog();
        return testing::AssertionResult(text.find(part) != std::string::npos) << "the log is: " << text;
    }

    test::Stage stage;
    TemporaryFolder folder;
    test::LogLines log;
    cc::RefPtr<ccb::CCBReader> reader = cc::autoreleased<ccb::CCBReader>(ccb::NodeLoaderLibrary::getInstance());
};
