// The types of objects that a media message can contain.
#pragma once

#include "app/sharing/tessel/TLObject.h"

#include <memory>

namespace app {

class TLMediaObject : public TLObject {
public:
    static std::unique_ptr<TLMediaObject> create(std::int64_t mediaType);   // null for an unknown type

    struct Kind {
        const char* className;
        std::optional<std::int64_t> mediaType;
        const char* mediaName = "";
    };
    const Kind& kind() const { return _kind; }

protected:
    explicit TLMediaObject(const Kind& kind) : TLObject(kind.className), _kind(kind) {}
    virtual void codeMedia(const Coder& field) = 0;   // all fields except the type

    static bool isUsable(const Text& text, std::size_t limit = longestText);   // neither empty nor too long
    bool checkURL(const char* name, const Text& url, const char* whenEmpty) const;

private:
    void codeFields(const Coder& field) final;

    Kind _kind;
};

struct TLImageObject : TLMediaObject {
    TLImageObject() : TLMediaObject({"TLImageObject", 1, "image"}) {}
    void codeMedia(const Coder& field) override;
    bool isValid() override;
    std::string stringifyToJSONString() const override;
    Data attachment() const override { return imageData; }

    Text imageUrl;
    Data imageData;
};

struct TLMusicObject : TLMediaObject {
    TLMusicObject() : TLMediaObject({"TLMusicObject", 2, "music"}) {}
    void codeMedia(const Coder& field) override;
    bool isValid() override;
    std::string stringifyToJSONString() const override;

    Text musicUrl, musicDataUrl, musicLowBandUrl, musicLowBandDataUrl;
};

/// Data that only the application that shared them can open.
struct TLAppExtendObject : TLMediaObject {
    TLAppExtendObject() : TLMediaObject({"TLAppExtendObject", 3, "appExtend"}) {}
    void codeMedia(const Coder& field) override;
    bool isValid() override;
    std::string stringifyToJSONString() const override;

    Text url, extInfo;
    Data fileData;
};

struct TLWebpageObject : TLMediaObject {
    TLWebpageObject() : TLMediaObject({"TLWebpageObject", 4, "webpage"}) {}
    void codeMedia(const Coder& field) override;
    bool isValid() override;
    std::string stringifyToJSONString() const override;

    Text webpageUrl;
};

struct TLVideoObject : TLMediaObject {
    TLVideoObject() : TLMediaObject({"TLVideoObject", 5, "video"}) {}
    void codeMedia(const Coder& field) override;
    bool isValid() override;
    std::string stringifyToJSONString() const override;

    Text videoUrl, videoLowBandUrl;
};

/// A recording of a public account. It is sent with the type of music.
struct TLPAAudioObject : TLMediaObject {
    TLPAAudioObject() : TLMediaObject({"TLPAAudioObject", 2}) {}
    void codeMedia(const Coder& field) override;
    bool isValid() override;

    Text paID, iconURL, audioURL;
    std::optional<std::int64_t> audioDuration;
};

/// The card of a public account. It is sent without a type.
struct TLPACardObject : TLMediaObject {
    TLPACardObject() : TLMediaObject({"TLPACardObject", std::nullopt}) {}
    void codeMedia(const Coder& field) override;
    bool isValid() override;

    Text paID;
};

}
