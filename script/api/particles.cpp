#include "engine/2d/particle/ParticleBatchNode.h"
#include "engine/2d/particle/ParticlePresets.h"
#include "engine/scene/sprite/SpriteFrame.h"
#include "script/api/common.h"

#include <cctype>
#include <deque>

namespace script {

using namespace cc;
using std::string;

namespace {

template<class T> constexpr bool hasVariance = false;
template<class T> constexpr bool hasVariance<Range<T>> = true;

/// The value of a property, or its variance.
template<bool isVariance, class T> auto& partOf(T& value)
{
    if constexpr (!hasVariance<T>) return value;
    else if constexpr (isVariance) return value.variance;
    else return value.mean;
}

template<bool isVariance> int getProperty(Lua& lua, const void* property)
{
    auto& settings = static_cast<ParticleSystem&>(*lua.self).getSettings();
    const auto get = [&](auto member) {
        return run(
            lua, [&] { return partOf<isVariance>(settings.*member); }, With<>{});
    };
    return std::visit(get, static_cast<const EmitterProperty*>(property)->member);
}

template<bool isVariance> int setProperty(Lua& lua, const void* property)
{
    auto& settings = static_cast<ParticleSystem&>(*lua.self).getSettings();
    const auto set = [&](auto member) {
        auto& value = partOf<isVariance>(settings.*member);
        return run(
            lua, [&](auto& newValue) { value = newValue; }, With<std::decay_t<decltype(value)>>{});
    };
    return std::visit(set, static_cast<const EmitterProperty*>(property)->member);
}

/// The types of the arguments and the result for reading or writing a property.
template<bool isVariance, bool isSet> const Overload* overloadsFor(const EmitterProperty& property)
{
    const auto overloads = []<class T>(T EmitterSettings::*) -> const Overload* {
        using Value = std::decay_t<decltype(partOf<isVariance>(std::declval<T&>()))>;
        if constexpr (isSet) return overloadsOfMethod<void, Value>;
        else return overloadsOfMethod<Value>;
    };
    return std::visit(overloads, property.member);
}

/// Adds functions that get and set each property of the emitter.
Class withProperties(Class c)
{
    static std::vector<Function> functions;
    static std::deque<string> names;
    for (const Function* function = c.functions; function->name; ++function) functions.push_back(*function);
    for (const EmitterProperty& property : emitterProperties) {
        const auto add = [&](const string& name, auto run, const Overload* overloads) {
            functions.emplace_back(
                names.emplace_back(name).c_str(), Binding{run, is<ParticleSystem>, &property, overloads});
        };
        string name(property.name);
        name[0] = char(std::toupper(name[0]));
        add("get" + name, getProperty<false>, overloadsFor<false, false>(property));
        add("set" + name, setProperty<false>, overloadsFor<false, true>(property));
        if (std::visit([]<class T>(T EmitterSettings::*) { return hasVariance<T>; }, property.member)) {
            add("get" + name + "Var", getProperty<true>, overloadsFor<true, false>(property));
            add("set" + name + "Var", setProperty<true>, overloadsFor<true, true>(property));
        }
    }
    functions.emplace_back();
    c.functions = functions.data();
    return c;
}

}

const Classes particles = {
    withProperties(CLASS(ParticleSystem, Node,
        PLAIN(create, createWithTotalParticles, getTotalParticles, setTotalParticles, getParticleCount, isFull,
            addParticle, isActive, stopSystem, resetSystem, updateWithNoTime, isAutoRemoveOnFinish,
            setAutoRemoveOnFinish, getTexture, setTexture, isBlendAdditive, setBlendAdditive, isOpacityModifyRGB,
            setOpacityModifyRGB, getBatchNode, getAtlasIndex, setAtlasIndex),
        FN(_realUpdate, with<float, bool>, with<float>), {"setBlendFunc", calls<setBlendFunc<T>>},
        // These functions do nothing: scripts have no access to single particles, or to how they are drawn.
        {"initParticle", [](ParticleSystem&, Ignored) {}}, {"updateQuadWithParticle", [](ParticleSystem&, Ignored) {}},
        {"postStep", [](ParticleSystem&) {}}, {"setBatchNode", [](ParticleSystem&, Ignored) {}})),
    CLASS(ParticleSystemQuad, ParticleSystem, PLAIN(createWithTotalParticles, setDisplayFrame, setTextureWithRect),
        STATIC(create, with<string>, with<>, with<ValueMap>)),

    CLASS(ParticleFire, ParticleSystemQuad, PLAIN(create, createWithTotalParticles)),
    CLASS(ParticleFireworks, ParticleSystemQuad, PLAIN(create, createWithTotalParticles)),
    CLASS(ParticleSun, ParticleSystemQuad, PLAIN(create, createWithTotalParticles)),
    CLASS(ParticleGalaxy, ParticleSystemQuad, PLAIN(create, createWithTotalParticles)),
    CLASS(ParticleFlower, ParticleSystemQuad, PLAIN(create, createWithTotalParticles)),
    CLASS(ParticleMeteor, ParticleSystemQuad, PLAIN(create, createWithTotalParticles)),
    CLASS(ParticleSpiral, ParticleSystemQuad, PLAIN(create, createWithTotalParticles)),
    CLASS(ParticleExplosion, ParticleSystemQuad, PLAIN(create, createWithTotalParticles)),
    CLASS(ParticleSmoke, ParticleSystemQuad, PLAIN(create, createWithTotalParticles)),
    CLASS(ParticleSnow, ParticleSystemQuad, PLAIN(create, createWithTotalParticles)),
    CLASS(ParticleRain, ParticleSystemQuad, PLAIN(create, createWithTotalParticles)),

    CLASS(ParticleBatchNode, Node, PLAIN(getTexture, setTexture, removeChildAtIndex, removeAllChildrenWithCleanup),
        {"setBlendFunc", calls<setBlendFunc<T>>},
        // The capacity isn't used: a batch node takes any number of particles.
        {"create", function([](const string& fileImage,
                                auto&... /*capacity*/) { return ParticleBatchNode::create(fileImage); },
                       with<string, int>, with<string>)},
        {"createWithTexture",
            function(
                [](Texture2D* texture, auto&... /*capacity*/) { return ParticleBatchNode::createWithTexture(texture); },
                with<Texture2D*, int>, with<Texture2D*>)},
        // These functions do nothing: the node has no atlas, because its children draw themselves.
        {"getTextureAtlas", [](ParticleBatchNode&) -> const Object* { return nullptr; }},
        {"setTextureAtlas", [](ParticleBatchNode&, Ignored) {}}, {"insertChild", [](ParticleBatchNode&, Ignored) {}},
        {"disableParticle", [](ParticleBatchNode&, Ignored) {}}),
};

}
