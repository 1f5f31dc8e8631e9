#pragma once

#include "engine/base/Ref.h"

#include <string>
#include <unordered_map>

namespace cc {
class Component;
namespace ui {
class Widget;
}
}

namespace ccs {

class WidgetReaderProtocol;

/// Makes the objects that the files of editors name by their classes. It knows all widgets; who reads such files enters
/// what else it needs. The answer is null for a name that it does not know, or for an object of another kind.
class ObjectFactory {
public:
    using Creator = cc::Ref* (*)();
    struct TInfo {
        std::string typeName;
        Creator creator;
    };

    static ObjectFactory* getInstance();
    void registerType(const TInfo& type);   // the first one under a name stays

    cc::Ref* createObject(const std::string& name) const;
    template<class T> T* create(const std::string& name) const { return dynamic_cast<T*>(createObject(name)); }
    cc::ui::Widget* createGUI(const std::string& name) const;        // also by the names of older editors
    cc::Component* createComponent(const std::string& name) const;   // by the names in scenes
    WidgetReaderProtocol* createWidgetReaderProtocol(const std::string& name) const;
    static std::string getWidgetClassName(const std::string& name);   // for the name of an older editor, or itself

private:
    ObjectFactory();

    std::unordered_map<std::string, Creator> _creators;
};

}
