#include "engine/studio/layout/ObjectFactory.h"

#include "engine/2d/node/Component.h"
#include "engine/studio/layout/WidgetReaderProtocol.h"
#include "engine/ui/Button.h"
#include "engine/ui/CheckBox.h"
#include "engine/ui/ImageView.h"
#include "engine/ui/LoadingBar.h"
#include "engine/ui/Slider.h"
#include "engine/ui/scroll/ListView.h"
#include "engine/ui/scroll/PageView.h"
#include "engine/ui/text/Text.h"
#include "engine/ui/text/TextAtlas.h"
#include "engine/ui/text/TextBMFont.h"
#include "engine/ui/text/TextField.h"

namespace ccs {

using namespace cc;
using std::string;

namespace {

template<class T> Ref* make() { return T::create(); }

const std::unordered_map<string, string> widgetNames{{"Panel", "Layout"}, {"TextArea", "Text"},
    {"TextButton", "Button"}, {"Label", "Text"}, {"LabelAtlas", "TextAtlas"}, {"LabelBMFont", "TextBMFont"}};

const std::unordered_map<string, string> componentNames{{"CCSprite", "ComRender"}, {"CCTMXTiledMap", "ComRender"},
    {"CCParticleSystemQuad", "ComRender"}, {"CCArmature", "ComRender"}, {"GUIComponent", "ComRender"},
    {"CCComAudio", "ComAudio"}, {"CCBackgroundAudio", "ComAudio"}, {"CCComController", "ComController"},
    {"CCComAttribute", "ComAttribute"}};

}

ObjectFactory::ObjectFactory()
    : _creators{{"Button", make<ui::Button>}, {"CheckBox", make<ui::CheckBox>}, {"ImageView", make<ui::ImageView>},
          {"Layout", make<ui::Layout>}, {"ListView", make<ui::ListView>}, {"LoadingBar", make<ui::LoadingBar>},
          {"PageView", make<ui::PageView>}, {"ScrollView", make<ui::ScrollView>}, {"Slider", make<ui::Slider>},
          {"Text", make<ui::Text>}, {"TextAtlas", make<ui::TextAtlas>}, {"TextBMFont", make<ui::TextBMFont>},
          {"TextField", make<ui::TextField>}}
{}

ObjectFactory* ObjectFactory::getInstance()
{
    static ObjectFactory factory;
    return &factory;
}

void ObjectFactory::registerType(const TInfo& type)
{
    if (type.creator) _creators.try_emplace(type.typeName, type.creator);
}

Ref* ObjectFactory::createObject(const string& name) const
{
    const auto found = _creators.find(name);
    return found == _creators.end() ? nullptr : found->second();
}

ui::Widget* ObjectFactory::createGUI(const string& name) const { return create<ui::Widget>(getWidgetClassName(name)); }

Component* ObjectFactory::createComponent(const string& name) const
{
    const auto ownName = componentNames.find(name);
    return ownName == componentNames.end() ? nullptr : create<Component>(ownName->second);
}

WidgetReaderProtocol* ObjectFactory::createWidgetReaderProtocol(const string& name) const
{
    return create<WidgetReaderProtocol>(name);
}

string ObjectFactory::getWidgetClassName(const string& name)
{
    const auto newName = widgetNames.find(name);
    return newName == widgetNames.end() ? name : newName->second;
}

}
