#pragma once

#include "engine/builder/PropertyValue.h"
#include "engine/scene/node/Node.h"

#include <map>

namespace ccb {

class CCBContext;

/// Creates the nodes of one class, and sets their properties. A loader is a table of properties that its constructor
/// fills. This base class has the properties that all nodes have.
///
///     struct GaugeLoader : NodeLoader {
///         GaugeLoader() { on<FLOAT>("level", &Gauge::setLevel); }
///         Node* createNode(Node*, CCBContext&) override { return Gauge::create(); }
///     };
class NodeLoader : public cc::Ref {
public:
    static NodeLoader* loader() { return cc::autoreleased<NodeLoader>(); }
    NodeLoader();

    // `parent` is the future parent of the node, or null for a root.
    cc::Node* loadNode(cc::Node* parent, CCBContext& reader) { return createNode(parent, reader); }
    /// Returns the custom properties: numbers, flags and strings that the table doesn't have.
    cc::ValueMap parseProperties(cc::Node& node, cc::Node* parent, CCBContext& reader) const;

protected:
    using enum PropertyType;

    virtual cc::Node* createNode(cc::Node* /*parent*/, CCBContext&) { return cc::Node::create(); }

    // These functions add a row to the table, or replace a row of the base class. The setter isn't called for a
    // resource that could not be loaded.
    template<PropertyType type, class T, class V> void on(const std::string& name, void (T::*setter)(V))
    {
        on<type, T>(name, [=](T& node, const ValueOf<type>& value) { (node.*setter)(static_cast<V>(value)); });
    }
    template<PropertyType type, class T> void on(const std::string& name, std::invocable<T&, ValueOf<type>> auto setter)
    {
        _setters[{type, name}] = [=](cc::Node& node, const PropertyValue& value) {
            if constexpr (std::is_pointer_v<ValueOf<type>>)
                if (!get<type>(value)) return;
            if (auto* fitting = dynamic_cast<T*>(&node)) setter(*fitting, get<type>(value));
        };
    }
    void ignore(PropertyType type, const std::string& name) { _setters[{type, name}] = nullptr; }

private:
    bool apply(cc::Node& node, const std::string& name, const PropertyValue& value) const;

    std::map<std::pair<PropertyType, std::string>, std::function<void(cc::Node&, const PropertyValue&)>> _setters;
};

}
