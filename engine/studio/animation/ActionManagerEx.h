#pragma once

#include "engine/base/Shared.h"
#include "engine/studio/animation/ActionObject.h"

#include <deque>

namespace ccs {

/// The UI animations of all loaded layouts, by the name of the file without its folders and by their own name.
///
/// When a name is loaded again, it goes on standing for the first load as long as any widget lives that this one
/// animates. Then the next load takes its place.
class ActionManagerEx : public cc::Ref, public cc::Shared<ActionManagerEx> {
public:
    void initWithDictionary(const std::string& fileName, cc::Json animation, cc::ui::Widget* root);

    // Null when there is none.
    ActionObject* getActionByName(const std::string& jsonName, const std::string& actionName);
    ActionObject* playActionByName(const std::string& jsonName, const std::string& actionName);
    ActionObject* playActionByName(const std::string& jsonName, const std::string& actionName, cc::CallFunc* callback);

    void releaseActionsByJsonName(const std::string& jsonName);   // and stops them
    void releaseActions();                                        // widgets that are on their way go on to its end

private:
    friend Shared;
    using Animations = cc::Vector<ActionObject*>;
    struct Loads {
        std::deque<Animations> all;   // the oldest first; never empty
        std::size_t enough = 16;      // that are looked through before there are more

        void add(Animations animations);
        const Animations& getCurrent();
    };

    ActionManagerEx() = default;

    std::unordered_map<std::string, Loads> _loadsByName;
};

}
