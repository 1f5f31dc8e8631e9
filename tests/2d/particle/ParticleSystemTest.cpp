#include "engine/2d/particle/ParticleBatchNode.h"
#include "engine/2d/particle/ParticlePresets.h"
#include "engine/renderer/Renderer.h"
#include "engine/renderer/shader/GLProgramState.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "tests/image/Pictures.h"
#include "tests/scene/Pictures.h"
#include "tests/support/Stage.h"

#include <gtest/gtest.h>

using namespace cc;
using PositionType = EmitterSettings::PositionType;

namespace {

class ParticleSystemTest : public testing::Test {
protected:
    /// Adds a system in the middle of the stage. It emits one particle at a time, which is 8 points wide and doesn't
    /// move.
    ParticleSystemQuad* addSystem(
        const Color4F& color = Color4F::RED, const RefPtr<Texture2D>& texture = test::picture("w", 1))
    {
        auto* system = ParticleSystemQuad::createWithTotalParticles(1);
        auto& settings = system->getSettings();
        settings.duration = EmitterSettings::endless;
        settings.emissionRate = 1000;
        settings.life.mean = 100;
        settings.startSize.mean = settings.endSize.mean = 8;
        settings.startColor.mean = settings.endColor.mean = color;
        system->setTexture(texture);
        system->setPosition(32, 32);
        stage.scene()->addChild(system);
        return system;
    }
    std::string look(std::initializer_list<Vec2> points) const
    {
        std::string letters;
        for (const Vec2& point : points) letters += test::letterOf(stage.pixel(int(point.x), int(point.y)));
        return letters;
    }

    test::Stage stage{64, 64};
};

}

TEST_F(ParticleSystemTest, DrawsSquares)
{
    auto* system = addSystem();
    auto& settings = system->getSettings();
    stage.step();
    EXPECT_EQ("r.r.", look({{29, 29}, {27, 32}, {35, 35}, {32, 37}}));

    system->resetSystem();
    settings.startStretchY.mean = settings.endStretchY.mean = 2;
    stage.step();
    EXPECT_EQ("rr.", look({{32, 25}, {32, 38}, {37, 32}}));

    system->resetSystem();
    settings.startSpin.mean = settings.endSpin.mean = 90;
    stage.step();
    EXPECT_EQ("rr.", look({{25, 32}, {38, 32}, {32, 37}}));

    system->resetSystem();
    settings.rotationIsDir = true;   // replaces the spin
    settings.angle.mean = 45;
    settings.speed.mean = 1;
    stage.step();
    EXPECT_EQ("rr..", look({{27, 37}, {37, 27}, {37, 37}, {27, 27}}));

    system->setTexture(nullptr);
    stage.step();
    EXPECT_EQ(".", look({{32, 32}}));
}

TEST_F(ParticleSystemTest, DrawsOnlyVisibleParticles)
{
    auto* system = addSystem();
    system->setPosition(-100, 32);
    stage.step();
    EXPECT_EQ(0, stage.director()->getRenderer()->getDrawnVertices());
    EXPECT_EQ(1, system->getParticleCount());

    // The particle is visible, although the emitter is outside of the window.
    auto& sourceX = system->getSettings().sourcePosition.x;
    sourceX = 132;
    system->resetSystem();
    stage.step();
    EXPECT_EQ("r", look({{32, 32}}));

    // The last of many particles is the only visible one.
    system->setTotalParticles(100);
    sourceX = 0;
    while (system->getParticleCount() < 99) system->addParticle();
    sourceX = 132;
    system->addParticle();
    stage.step();
    EXPECT_EQ("r", look({{32, 32}}));
}

TEST_F(ParticleSystemTest, KeepsItsTextureRectangle)
{
    const auto texture = test::picture("rgbw", 2);
    auto* system = addSystem(Color4F::WHITE);
    const std::initializer_list<Vec2> upperRow{{30, 34}, {34, 34}};
    system->setTextureWithRect(texture, Rect(8, 0, 8, 8));
    stage.step();
    EXPECT_EQ("gg", look(upperRow));

    system->setTotalParticles(5);
    system->addParticle();
    stage.step();
    EXPECT_EQ("gg", look(upperRow));

    // The left column, rotated within the texture.
    system->setDisplayFrame(SpriteFrame::createWithTexture(texture, Rect(0, 0, 16, 8), true, Vec2::ZERO, Size(16, 8)));
    system->setDisplayFrame(nullptr);
    auto* batch = ParticleBatchNode::createWithTexture(texture);
    stage.scene()->addChild(batch);
    for (Node* parent :
        {static_cast<Node*>(stage.scene()), static_cast<Node*>(batch), static_cast<Node*>(stage.scene())}) {
        parent->addChild(system);
        stage.step();
        EXPECT_EQ("rb", look({{30, 32}, {34, 32}}));
    }
}

TEST_F(ParticleSystemTest, ColorsFollowTheirStages)
{
    auto& settings = addSystem({0, 0, 0, 1})->getSettings();
    settings.life.mean = 2;
    settings.useMidColor1 = settings.useMidColor2 = settings.useMidColor3 = true;
    settings.midColorPercent1 = 0.5f;
    settings.midColorPercent2 = 0.4f;   // ignored, because it isn't after the first one
    settings.midColorPercent3 = 1;      // ignored, because it isn't below 1
    settings.midColor1.mean = {1, 0, 0, 1};
    settings.endColor.mean = {1, 1, 0, 1};
    // The step skips a whole stage.
    for (const auto& [seconds, red, green] : {std::tuple(0.5f, 127, 0), {1.4f, 255, 229}}) {
        stage.step(seconds);
        EXPECT_NEAR(red, stage.pixel(32, 32).r, 2);
        EXPECT_NEAR(green, stage.pixel(32, 32).g, 2);
    }
}

TEST_F(ParticleSystemTest, FadesWithAPremultipliedTexture)
{
    const std::uint8_t white[]{255, 255, 255, 255};
    auto premultiplied = makeRef<Texture2D>();
    ASSERT_TRUE(premultiplied->initWithPremultipliedData(white, 1, 1));
    for (const auto& texture : {test::picture("w", 1), premultiplied}) {
        auto* system = addSystem({1, 0, 0, 0.5f}, texture);
        stage.step();
        EXPECT_NEAR(127, stage.pixel(32, 32).r, 1);
        system->removeFromParent();
    }
}

TEST_F(ParticleSystemTest, MovesParticlesByPositionType)
{
    struct {
        PositionType type;
        // Colours at the old position, at the new one, and at the old one with the movement of the parent.
        const char* look;
    } const cases[] = {{PositionType::FREE, "r.."}, {PositionType::RELATIVE, "..r"}, {PositionType::GROUPED, ".r."}};
    for (const auto& [type, expected] : cases) {
        SCOPED_TRACE(int(type));
        auto* parent = Node::create();
        auto* system = addSystem();
        stage.scene()->removeAllChildren();
        stage.scene()->addChild(parent);
        parent->addChild(system);
        system->getSettings().positionType = type;
        system->setRotation(180);
        system->setScale(0.5f);
        system->setPosition(10, 10);
        stage.step();
        EXPECT_EQ("r", look({{10, 10}}));

        system->setPosition(30, 10);
        parent->setPosition(0, 40);
        stage.step();
        EXPECT_EQ(expected, look({{10, 10}, {30, 50}, {10, 50}}));
        stage.scene()->setPosition(5, 5);   // moves all particles, as in a transition
        stage.step();
        EXPECT_EQ(expected, look({{15, 15}, {35, 55}, {15, 55}}));
        stage.scene()->setPosition(0, 0);
    }
}

TEST_F(ParticleSystemTest, MovesParticlesInBothEmitterModes)
{
    auto* system = addSystem();
    auto& settings = system->getSettings();
    settings.speed.mean = 10;
    settings.gravity = {0, 20};
    stage.step(1);
    EXPECT_EQ("r", look({{42, 52}}));

    system->resetSystem();
    settings.gravity = {0, 0};
    settings.tangentialAccel.mean = 20;   // anticlockwise
    for (int i = 0; i < 2; ++i) stage.step(1);
    EXPECT_EQ("r", look({{52, 52}}));

    system->resetSystem();
    settings.emitterMode = EmitterSettings::Mode::RADIUS;
    settings.startRadius.mean = 20;
    settings.endRadius.mean = EmitterSettings::sameAsStart;
    settings.rotatePerSecond.mean = 90;
    stage.step(1);
    EXPECT_EQ("r", look({{32, 12}}));

    system->resetSystem();
    settings.rotatePerSecond.mean = 0;
    settings.amplitudeY.mean = 10;
    settings.periodY.mean = 0;   // means no oscillation
    settings.amplitudeX.mean = 10;
    settings.periodX.mean = 2;
    int leftmost = 64, rightmost = 0;
    for (int frame = 0; frame < 40; ++frame) {
        stage.step(0.05f);
        int left = 0;
        while (left < 63 && stage.pixel(left, 32).r == 0) ++left;
        leftmost = std::min(leftmost, left);
        rightmost = std::max(rightmost, left);
    }
    EXPECT_NEAR(12 - 4 - 10, leftmost, 2);
    EXPECT_NEAR(12 - 4 + 10, rightmost, 2);
}

TEST_F(ParticleSystemTest, StopsItsTimeWhileItIsInvisible)
{
    auto* system = addSystem();
    system->getSettings().duration = 1;
    system->getSettings().life.mean = 1.5f;
    stage.step(0.5f);
    const auto waitUnseen = [&] {
        stage.steps(5, 1);
        EXPECT_EQ(".", look({{32, 32}}));
        EXPECT_TRUE(system->isActive());
        EXPECT_EQ(1, system->getParticleCount());
    };
    system->setOpacity(0);
    waitUnseen();
    system->setOpacity(1);   // any opacity above 0 counts as visible
    stage.scene()->setVisible(false);
    waitUnseen();
    stage.scene()->setVisible(true);
    stage.step(0.1f);
    EXPECT_EQ("r", look({{32, 32}}));
    stage.steps(2, 0.5f);
    EXPECT_FALSE(system->isActive());
    EXPECT_EQ(".", look({{32, 32}}));
}

TEST_F(ParticleSystemTest, RemovesItselfAtItsEnd)
{
    const RefPtr system = addSystem();
    auto& settings = system->getSettings();
    system->setAutoRemoveOnFinish(true);
    system->stopSystem();   // before the first particle
    stage.steps(3);
    EXPECT_TRUE(system->getParent());

    settings.emissionRate = 1;   // each particle dies before the next one is created
    settings.life.mean = 0.1f;
    settings.duration = 3;
    system->resetSystem();
    stage.steps(25, 0.1f);
    EXPECT_TRUE(system->getParent());
    stage.steps(10, 0.1f);
    EXPECT_FALSE(system->getParent());

    auto* throttled = addSystem();   // a rate of 0 also ends the emission
    throttled->setAutoRemoveOnFinish(true);
    throttled->getSettings().life.mean = 0.1f;
    stage.step();
    throttled->getSettings().emissionRate = 0;
    stage.step(0.2f);
    EXPECT_TRUE(stage.scene()->getChildren().empty());

    // The system removes itself during its warm-up, while only its parent owns it.
    auto* warm = addSystem();
    warm->setAutoRemoveOnFinish(true);
    warm->getSettings().life.mean = warm->getSettings().duration = 0.1f;
    warm->getSettings().accumulateTime = 1;
    stage.step();
    EXPECT_TRUE(stage.scene()->getChildren().empty());
}

TEST_F(ParticleSystemTest, ExplodesWithFewParticles)
{
    for (const auto& [total, expected] : {std::pair(300, 6), {40, 40}, {5, 5}, {0, 0}}) {
        SCOPED_TRACE(total);
        const RefPtr explosion = ParticleSystemQuad::createWithTotalParticles(700);
        applyPreset(*explosion, ParticlePreset::EXPLOSION);
        explosion->setAutoRemoveOnFinish(true);
        // A game may first remove all particles, and then set a lower number for slow phones.
        explosion->setTotalParticles(0);
        explosion->setTotalParticles(total);
        EXPECT_FLOAT_EQ(total / 5.0f, explosion->getSettings().emissionRate) << "a script may still make it last";
        stage.scene()->addChild(explosion);
        stage.steps(8);
        EXPECT_NEAR(expected, explosion->getParticleCount(), 1);
        EXPECT_EQ(expected > 0, explosion->getParent() != nullptr) << "stays until its last particle is gone";
        stage.steps(80, 0.1f);
        EXPECT_FALSE(explosion->getParent());
    }
    for (const float rate : {0, 3}) {   // set by a script, and too low for any particle
        auto* silent = addSystem();
        silent->setTotalParticles(200);
        silent->getSettings().emissionRate = rate;
        silent->getSettings().duration = 0.1f;
        for (int i = 0; i < 20; ++i) {
            stage.step();
            EXPECT_EQ(0, silent->getParticleCount());
        }
    }
}

TEST_F(ParticleSystemTest, BurstsAgainWhileItIsFull)
{
    auto* system = addSystem();
    system->getSettings().duration = 0.01f;
    stage.step();
    system->getSettings().startColor.mean = system->getSettings().endColor.mean = Color4F::GREEN;
    system->resetSystem();
    EXPECT_EQ(1, system->getParticleCount());   // the old particle stays until the next step
    stage.step();
    EXPECT_EQ("g", look({{32, 32}}));
}

TEST_F(ParticleSystemTest, KeepsTheShaderOfAScript)
{
    auto* system = addSystem();
    auto* own = GLProgramState::create(system->getGLProgram());
    system->setGLProgramState(own);
    system->setTexture(test::picture("g", 1));
    EXPECT_EQ(own, system->getGLProgramState());
}

TEST_F(ParticleSystemTest, LimitsTheNumberOfParticles)
{
    auto* system = addSystem();
    system->setTotalParticles(3);
    EXPECT_FLOAT_EQ(0.03f, system->getSettings().emissionRate);
    EXPECT_TRUE(system->addParticle() && system->addParticle() && system->addParticle());
    EXPECT_TRUE(system->isFull());
    EXPECT_FALSE(system->addParticle());

    system->getSettings().life.mean = 0;
    for (const auto& [wanted, total] : {std::pair(2, 2), {-5, 0}, {2000000000, ParticleSystem::maxParticles}}) {
        system->setTotalParticles(wanted);
        EXPECT_EQ(total, system->getTotalParticles());
        EXPECT_FLOAT_EQ(0.03f, system->getSettings().emissionRate);
    }
}

TEST_F(ParticleSystemTest, WarmsUpOnce)
{
    struct {
        float time, delta;
        int particles;
    } const cases[] = {{1.05f, 0.1f, 10}, {1, 0.1f, 10}, {1, 0, 0}, {1e30f, 1e-6f, 0}, {NAN, 0.1f, 0}};
    for (const auto& [time, delta, particles] : cases) {
        SCOPED_TRACE(time);
        auto* system = addSystem();
        system->setTotalParticles(100);
        auto& settings = system->getSettings();
        settings.emissionRate = 1 / 0.0999f;   // one particle in each step
        settings.accumulateTime = time;
        settings.accumulateDelta = delta;
        system->update(0);
        EXPECT_EQ(particles, system->getParticleCount());
        system->resetSystem();
        system->update(0);
        EXPECT_EQ(0, system->getParticleCount());
    }
}

TEST_F(ParticleSystemTest, EveryPresetShowsSomething)
{
    const auto light = [this] {
        int sum = 0;
        for (int x = 0; x < 64; x += 4)
            for (int y = 0; y < 64; y += 4) sum += stage.pixel(x, y).r + stage.pixel(x, y).b;
        return sum;
    };
    const Vector<ParticleSystemQuad*> systems{ParticleFire::create(), ParticleFireworks::create(),
        ParticleSun::create(), ParticleGalaxy::create(), ParticleFlower::create(), ParticleMeteor::create(),
        ParticleSpiral::create(), ParticleExplosion::create(), ParticleSmoke::create(), ParticleSnow::create(),
        ParticleRain::create()};
    for (auto* system : systems) {
        SCOPED_TRACE(typeid(*system).name());
        stage.scene()->removeAllChildren();
        stage.step();
        EXPECT_EQ(0, light());
        stage.scene()->addChild(system);
        int frames = 0;
        for (; frames < 50 && light() < 100; ++frames) stage.step(0.1f);
        EXPECT_LT(frames, 50);
    }
    EXPECT_FLOAT_EQ(100 / 3.0f, ParticleFire::createWithTotalParticles(100)->getSettings().emissionRate);
    EXPECT_FLOAT_EQ(7000, ParticleExplosion::create()->getSettings().emissionRate);
    EXPECT_EQ(32, ParticleRain::create()->getSettings().posVar.x) << "falls across the whole window";
}

TEST_F(ParticleSystemTest, ABatchDrawsItsSystemsTogether)
{
    const auto texture = test::picture("w", 1);
    auto* batch = ParticleBatchNode::createWithTexture(texture);
    stage.scene()->addChild(batch);
    const RefPtr red = addSystem(), green = addSystem(Color4F::GREEN), blue = addSystem(Color4F::BLUE);
    batch->addChild(red, 0);
    batch->addChild(green, 0);
    batch->addChild(blue, -1);
    batch->addChild(Node::create());
    EXPECT_EQ(3, batch->getChildrenCount());
    green->setScale(3);   // has no effect in a batch
    stage.step();
    EXPECT_EQ("g.", look({{32, 32}, {38, 32}}));
    EXPECT_EQ(1, stage.director()->getRenderer()->getDrawnBatches());

    blue->setLocalZOrder(1);
    stage.step();
    EXPECT_EQ("b", look({{32, 32}}));
    blue->setVisible(false);
    stage.step();
    EXPECT_EQ("g", look({{32, 32}}));

    stage.scene()->removeAllChildren();   // destroys the batch, but not the systems
    EXPECT_FALSE(green->getBatchNode());
    stage.scene()->addChild(green);
    stage.step();
    EXPECT_EQ("gg", look({{32, 32}, {38, 32}}));
}

TEST_F(ParticleSystemTest, ABatchBlendsLikeItsFirstSystem)
{
    auto* batch = ParticleBatchNode::createWithTexture(test::picture("w", 1));
    stage.scene()->addChild(batch);
    for (const Color4F& color : {Color4F::RED, Color4F::GREEN}) {
        auto* system = addSystem(color);
        system->setBlendAdditive(true);
        batch->addChild(system);
    }
    stage.step();
    EXPECT_EQ(Color4B(255, 255, 0, 255), stage.pixel(32, 32));
}
