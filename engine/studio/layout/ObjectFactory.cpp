#include "engine/studio/layout/ObjectFactory.h"

#include "engine/scene/node/Component.h"
#include "engine/studio/layout/WidgetClass.h"
#include "engine/studio/layout/WidgetReaderProtocol.h"
#include "engine/ui/Widget.h"

namespace ccs {

using namespace cc;
using std::string;

namespace {

const std::unordered_map<string, string> componentNames{{"CCSprite", "ComRender"}, {"CCTMXTiledMap", "ComRender"},
    {"CCParticleSystemQuad", "ComRender"}, {"CCArmature", "ComRender"}, {"GUIComponent", "ComRender"},
    {"CCComAudio", "ComAudio"}, {"CCBackgroundAudio", "ComAudio"}, {"CCComController", "ComController"},
    {"CCComAttribute", "ComAttribute"}};

}

ObjectFactory::ObjectFactory()
{
    for (const WidgetClass& widgetClass : WidgetClass::all()) _creators[widgetClass.name] = widgetClass.create;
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
    const WidgetClass* widgetClass = WidgetClass::findByOlderName(name);
    return widgetClass && name != "DragPanel" ? widgetClass->name : name;   // "DragPanel" is unknown in newer files
}

}
