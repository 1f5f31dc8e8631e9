#pragma once

#include "engine/base/Permanent.h"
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

/// Creates objects by the class names in editor files. It knows all widgets; readers register the other classes that
/// they need. It returns null when the class is unknown or isn't derived from the requested type.
class ObjectFactory : public cc::Permanent<ObjectFactory> {
public:
    using Creator = cc::Ref* (*)();
    struct TInfo {
        std::string typeName;
        Creator creator;
    };

    void registerType(const TInfo& type);   // does nothing if the name is already registered

    cc::Ref* createObject(const std::string& name) const;
    template<class T> T* create(const std::string& name) const { return dynamic_cast<T*>(createObject(name)); }
    cc::ui::Widget* createGUI(const std::string& name) const;        // also accepts the names of older editors
    cc::Component* createComponent(const std::string& name) const;   // by the names in scene files
    WidgetReaderProtocol* createWidgetReaderProtocol(const std::string& name) const;
    /// Converts the name of an older editor; returns other names unchanged.
    static std::string getWidgetClassName(const std::string& name);

private:
    friend Permanent;
    ObjectFactory();

    std::unordered_map<std::string, Creator> _creators;
};

}
