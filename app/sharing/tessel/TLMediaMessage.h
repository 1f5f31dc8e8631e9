#pragma once

#include "app/sharing/SharedImage.h"
#include "app/sharing/tessel/TLMediaObjects.h"

namespace app {

/// Something to look at or listen to, with the words and the small picture that stand for it in a chat.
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
