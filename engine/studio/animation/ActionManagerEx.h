#pragma once

#include "engine/base/Shared.h"
#include "engine/studio/animation/ActionObject.h"

#include <deque>

namespace ccs {

/// The UI animations of all loaded layouts. They are found by the file name of the layout, without its folder, and by
/// their own name.
///
/// If a layout is loaded again, its name still refers to the first load as long as that has widgets. Then it refers to
/// the next load.
class ActionManagerEx : public cc::Ref, public cc::Shared<ActionManagerEx> {
public:
    void initWithDictionary(const std::string& fileName, cc::Json animation, cc::ui::Widget* root);

    // Null when there is none.
    ActionObject* getActionByName(const std::string& jsonName, const std::string& actionName);
    ActionObject* playActionByName(const std::string& jsonName, const std::string& actionName);
    ActionObject* playActionByName(const std::string& jsonName, const std::string& actionName, cc::CallFunc* callback);

    void releaseActionsByJsonName(const std::string& jsonName);   // also stops them
    /// Animations that are playing continue to their end, but don't call their callbacks.
    void releaseActions();

private:
    friend Shared;
    using Animations = cc::Vector<ActionObject*>;
    struct Loads {
        std::deque<Animations> all;   // the oldest first; never empty
        std::size_t limit = 16;       // when there are more loads, those without widgets are removed

        void add(Animations animations);
        const Animations& getCurrent();
    };

    ActionManagerEx() = default;

    std::unordered_map<std::string, Loads> _loadsByName;
};

}
