#pragma once

#include "engine/base/Shared.h"
#include "engine/file/Json.h"
#include "engine/ui/Widget.h"

#include <unordered_map>

namespace ccs {

/// Creates a tree of widgets from a layout file of the studio editor.
class GUIReader : public cc::Ref, public cc::Shared<GUIReader> {
public:
    /// Returns the root, or null. Adds the animations of the file to the ActionManagerEx.
    cc::ui::Widget* widgetFromJsonFile(const std::string& fileName);
    const std::string& getFilePath() const { return _filePath; }   // the folder of the last file, ending in "/"
    int getVersionInteger(const std::string& version) const;       // "1.2.3.4" gives 1234

    void storeFileDesignSize(const std::string& fileName, const cc::Size& size) { _designSizes[fileName] = size; }
    cc::Size getFileDesignSize(const std::string& fileName) const;   // zero for a file that was not loaded

    /// Reads the "customProperty" of a widget whose class has no reader in the ObjectFactory.
    using ParseCallBack =
        std::function<void(const std::string& className, cc::Ref* widget, const cc::Json& customOptions)>;
    void setParseCallBack(const std::string& className, ParseCallBack callback);
    ParseCallBack getParseCallBack(const std::string& className) const;

private:
    friend Shared;
    GUIReader();

    std::string _filePath;
    std::unordered_map<std::string, cc::Size> _designSizes;
    std::unordered_map<std::string, ParseCallBack> _parseCallBacks;
};

}
