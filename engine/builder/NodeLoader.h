#pragma once

#include "engine/2d/node/Node.h"
#include "engine/builder/PropertyValue.h"

#include <map>

namespace ccb {

class CCBContext;

/// Makes the nodes of one class for a reader, and gives them their properties. A loader is a table of the properties that
/// its class has, which its constructor fills; this one has those of every node.
///
///     struct GaugeLoader : NodeLoader {
///         GaugeLoader() { on<FLOAT>("level", &Gauge::setLevel); }
///         Node* createNode(Node*, CCBContext&) override { return Gauge::create(); }
///     };
class NodeLoader : public cc::Ref {
public:
    static NodeLoader* loader() { return cc::autoreleased<NodeLoader>(); }
    NodeLoader();

    // The parent is the one that the node will get: null for a root.
    cc::Node* loadNode(cc::Node* parent, CCBContext& reader) { return createNode(parent, reader); }
    /// Answers the custom properties: those numbers, flags and strings that the table has no row for.
    cc::ValueMap parseProperties(cc::Node& node, cc::Node* parent, CCBContext& reader) const;

protected:
    using enum PropertyType;

    virtual cc::Node* createNode(cc::Node* /*parent*/, CCBContext&) { return cc::Node::create(); }

    // Each adds a row, in place of one that a base has. What could not be loaded never reaches a setter.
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
