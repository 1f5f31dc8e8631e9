#pragma once

#include "app/sharing/SharedImage.h"
#include "app/sharing/tessel/TLMediaObjects.h"

namespace app {

/// A media object, with the title, the description and the thumbnail that a chat shows for it.
struct TLMediaMessage : TLObject {
    TLMediaMessage() : TLObject("TLMediaMessage") {}

    void setThumbImage(const SharedImage& image);

    void codeFields(const Coder& field) override;
    bool isValid() override;
    std::string stringifyToJSONString() const override { return describe({{"title", title}, {"desc", description}}); }
    Data attachment() const override { return thumbData; }

    Text title, description;
    Data thumbData;
    std::unique_ptr<TLMediaObject> mediaObject;
};

}
