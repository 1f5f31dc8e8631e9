#include "engine/studio/layout/ObjectFactory.h"

#include "engine/ui/Button.h"
#include "tests/studio/StudioStage.h"

using namespace cc;
using ccs::ObjectFactory;

namespace {

using ObjectFactoryTest = StudioStage;

TEST_F(ObjectFactoryTest, CreatesWidgetsByTheirOldNames)
{
    const std::pair<const char*, const char*> cases[]{{"Button", "Button"}, {"TextButton", "Button"},
        {"Panel", "Layout"}, {"ListView", "ListView"}, {"Widget", "nothing"}, {"", "nothing"}};
    for (const auto& [name, description] : cases) {
        const ui::Widget* widget = ObjectFactory::getInstance()->createGUI(name);
        EXPECT_EQ(description, widget ? widget->getDescription() : "nothing") << name;
    }
}

TEST_F(ObjectFactoryTest, ReturnsNullForClassesOfAnotherKind)
{
    auto* factory = ObjectFactory::getInstance();
    factory->registerType({"PlainNode", []() -> Ref* { return Node::create(); }});
    // Ignored, because the name is registered.
    factory->registerType({"PlainNode", []() -> Ref* { return ui::Button::create(); }});
    EXPECT_TRUE(factory->createObject("PlainNode"));
    EXPECT_FALSE(factory->createGUI("PlainNode"));
    EXPECT_FALSE(factory->createComponent("PlainNode"));
    EXPECT_FALSE(factory->createComponent("CCScene"));
}

}
