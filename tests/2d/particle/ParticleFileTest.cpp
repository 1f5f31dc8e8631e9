#include "engine/2d/particle/ParticleSystemQuad.h"
#include "engine/file/FileUtils.h"
#include "engine/file/PropertyList.h"
#include "tests/image/Pictures.h"
#include "tests/platform/TemporaryFolder.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;

namespace {

// Compressed images with one red and with one green pixel, and data that isn't an image.
constexpr const char* red =
    "H4sIAAAAAAACA+sM8HPn5ZLiYmBg4PX0cAkC0owgzMEEJCeUB98DUjyeLo4hFXOSf5w/wMDAzMjIcPLfpPdAcQZPVz+XdU4JTQBRD9oCRQAAAA==";
constexpr const char* green =
    "H4sIAAAAAAACA+sM8HPn5ZLiYmBg4PX0cAkC0owgzMEEJCeUB98DUjyeLo4hFXOSE36cZ2BgYmJkqOZsrACKM3i6+rmsc0poAgA3bipRRQAAAA==";
constexpr const char* noPicture = "H4sIAAAAAAACA8vLVyjITC4pLUoFAGHgv90KAAAA";

class ParticleFileTest : public testing::Test {
protected:
    test::Stage stage{64, 64};
    test::LogLines log;
};

ValueMap still(const char* picture)
{
    return {{"maxParticles", 1}, {"particleLifespan", 100}, {"startParticleSize", 16}, {"finishParticleSize", -1},
        {"startColorRed", 1}, {"startColorGreen", 1}, {"startColorAlpha", 1}, {"finishColorRed", 1},
        {"finishColorGreen", 1}, {"finishColorAlpha", 1}, {"blendFuncSource", GL_ONE},
        {"blendFuncDestination", GL_ONE_MINUS_SRC_ALPHA}, {"duration", -1}, {"sourcePositionx", 32.0},
        {"sourcePositiony", 32.0}, {"textureFileName", "particle.png"}, {"textureImageData", picture}};
}

}

TEST_F(ParticleFileTest, ReadsTheSettings)
{
    const ValueMap file{{"maxParticles", 30}, {"particleLifespan", "2"}, {"particleLifespanVariance", 0.5},
        {"startColorBlue", 0.25}, {"finishColorVarianceAlpha", 0.75}, {"startParticleStretchY", 3},
        {"amplitudeYExVariance", 4}, {"gravityy", -8}, {"radialAccelVariance", 5}, {"sourcePositiony", 6},
        {"sourcePositionVariancex", 7}, {"maxRadius", 9.9}, {"minRadiusVariance", 9.9}, {"useMidColor2", true},
        {"periodY", 1e39}};
    auto* system = ParticleSystemQuad::create(file);
    const auto& s = system->getSettings();
    EXPECT_EQ(30, system->getTotalParticles());
    EXPECT_EQ(15, s.emissionRate);
    EXPECT_EQ(0.5f, s.life.variance);
    EXPECT_EQ(0.25f, s.startColor.mean.b);
    EXPECT_EQ(0.75f, s.endColor.variance.a);
    EXPECT_EQ(3, s.endStretchY.mean);
    EXPECT_EQ(4, s.amplitudeYEx.variance);
    EXPECT_EQ(Vec2(0, -8), s.gravity);
    EXPECT_EQ(5, s.radialAccel.variance);
    EXPECT_EQ(Vec2(0, 6), system->getPosition());
    EXPECT_EQ(Vec2(7, 0), s.posVar);
    EXPECT_EQ(0, s.startRadius.mean);   // ignored, because it belongs to the other mode
    EXPECT_TRUE(s.useMidColor2);
    EXPECT_EQ(0, s.midColorPercent2);
    EXPECT_EQ(0, s.periodY.mean);
    EXPECT_EQ(1, s.periodX.mean);
    EXPECT_FALSE(s.movesBackwards);
    EXPECT_TRUE(s.circlesMirrored);

    // A file from an older editor.
    ValueMap old = file;
    old["emitterType"] = 1;
    EXPECT_EQ(9.9f, ParticleSystemQuad::create(old)->getSettings().startRadius.mean);
    old["configName"] = "old";
    EXPECT_EQ(9, ParticleSystemQuad::create(old)->getSettings().startRadius.mean);
    EXPECT_TRUE(ParticleSystemQuad::create(old)->getSettings().movesBackwards);
    old["yCoordFlipped"] = -1;
    EXPECT_FALSE(ParticleSystemQuad::create(old)->getSettings().movesBackwards);
    EXPECT_FALSE(ParticleSystemQuad::create(old)->getSettings().circlesMirrored);
    EXPECT_TRUE(log.lines.empty());
}

TEST_F(ParticleFileTest, ReadsAnEmbeddedTexture)
{
    for (const auto& [picture, color] : {std::pair(red, Color4B::RED), {green, Color4B::GREEN}}) {
        auto* system = ParticleSystemQuad::create(still(picture));   // both files name it particle.png
        system->addParticle();
        stage.scene()->addChild(system);
        stage.step();
        EXPECT_EQ(color, stage.pixel(32, 32));
    }
    EXPECT_TRUE(log.lines.empty());

    auto* system = ParticleSystemQuad::create(still(""));
    EXPECT_FALSE(system->getTexture());
    system->addParticle();
    stage.scene()->addChild(system);
    stage.step();
    ASSERT_EQ(1u, log.lines.size());
    EXPECT_NE(std::string::npos, log.lines[0].find("particle.png"));
}

TEST_F(ParticleFileTest, RejectsInvalidFiles)
{
    TemporaryFolder folder;
    const auto write = [&](const char* key, Value value) {
        ValueMap file = still(red);
        file[key] = std::move(value);
        return writePropertyList(file);
    };
    struct {
        std::string xml;
        bool isFine;
    } const cases[] = {
        {write("maxParticles", -5), true},
        {write("maxParticles", 2000000000), false},
        {write("emitterType", 2), false},
        {write("textureImageData", noPicture), false},
        {write("textureImageData", "!"), false},
        {write("textureImageData", "AAAA"), false},
        {write("startParticleSize", 1e39), true},
        {write("particleLifespan", "inf"), true},
        {write("particleLifespan", 0), true},
        {write("duration", "x").substr(0, 600), false},
        {"", false},
        {"<plist><array/></plist>", false},
        {"no list", false},
    };
    for (const auto& [xml, isFine] : cases) {
        SCOPED_TRACE(&isFine - &cases[0].isFine);
        log.lines.clear();
        folder.write("effect.plist", xml);
        auto* system = ParticleSystemQuad::create(folder / "effect.plist");
        EXPECT_EQ(isFine, system != nullptr);
        EXPECT_EQ(isFine ? 0u : 1u, log.lines.size());
        if (system) stage.scene()->addChild(system);
        stage.steps(3);
    }
    log.lines.clear();
    EXPECT_FALSE(ParticleSystem::create("missing.plist"));
    EXPECT_EQ(1u, log.lines.size());
}
