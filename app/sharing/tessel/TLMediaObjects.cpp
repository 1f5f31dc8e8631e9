#include "app/sharing/tessel/TLMediaObjects.h"

#include "engine/base/Log.h"

namespace app {

std::unique_ptr<TLMediaObject> TLMediaObject::create(std::int64_t mediaType)
{
    switch (mediaType) {
    case 1: return std::make_unique<TLImageObject>();
    case 2: return std::make_unique<TLMusicObject>();
    case 3: return std::make_unique<TLAppExtendObject>();
    case 4: return std::make_unique<TLWebpageObject>();
    case 5: return std::make_unique<TLVideoObject>();
    default: return nullptr;
    }
}

bool TLMediaObject::isUsable(const Text& text, std::size_t limit)
{
    const std::size_t length = lengthOf(text);
    return length > 0 && length <= limit;
}

bool TLMediaObject::checkURL(const char* name, const Text& url, const char* whenEmpty) const
{
    const std::string label = std::string(name) + ' ';
    return lengthOf(url) == 0 ? fail(label + whenEmpty) : checkLength(label, lengthOf(url), longestText);
}

void TLMediaObject::codeFields(const Coder& field)
{
    if (field.to) field("mediaType", _kind.mediaType);
    codeMedia(field);
}

void TLImageObject::codeMedia(const Coder& field)
{
    field("imageUrl", imageUrl);
    field("imageData", imageData);
}

bool TLImageObject::isValid()
{
    if (!imageData && !imageUrl) return fail("imageUrl & imageData == nil");
    return checkLength("imageData ", lengthOf(imageData), largestData) &&
           checkLength("imagUrl ", lengthOf(imageUrl), longestText);
}

std::string TLImageObject::stringifyToJSONString() const { return describe({{"imageUrl", imageUrl}}); }

void TLMusicObject::codeMedia(const Coder& field)
{
    field("musicUrl", musicUrl);
    field("musicDataUrl", musicDataUrl);
    field("musicLowBandUrl", musicLowBandUrl);
    field("musicLowBandDataUrl", musicLowBandDataUrl);
}

bool TLMusicObject::isValid()
{
    if (isUsable(musicUrl) || isUsable(musicLowBandUrl) || isUsable(musicDataUrl)) return true;
    return checkURL("musicLowBandDataUrl", musicLowBandDataUrl, "== nil!");
}

std::string TLMusicObject::stringifyToJSONString() const
{
    return describe({{"musicUrl", musicUrl}, {"musicDataUrl", musicDataUrl}, {"musicLowBandUrl", musicLowBandUrl},
        {"musicLowBandDataUrl", musicLowBandDataUrl}});
}

void TLAppExtendObject::codeMedia(const Coder& field)
{
    field("url", url);
    field("extInfo", extInfo);
    field("fileData", fileData);
}

bool TLAppExtendObject::isValid()
{
    if (isUsable(url) || isUsable(extInfo, 2048)) return true;
    return fileData ? checkLength("fileData ", lengthOf(fileData), largestData) : fail("fileData == nil!");
}

std::string TLAppExtendObject::stringifyToJSONString() const { return describe({{"url", url}, {"extInfo", extInfo}}); }

void TLWebpageObject::codeMedia(const Coder& field) { field("webpageUrl", webpageUrl); }

bool TLWebpageObject::isValid() { return checkURL("webpageUrl", webpageUrl, "nil!"); }

std::string TLWebpageObject::stringifyToJSONString() const { return describe({{"webpageUrl", webpageUrl}}); }

void TLVideoObject::codeMedia(const Coder& field)
{
    field("videoUrl", videoUrl);
    field("videoLowBandUrl", videoLowBandUrl);
}

bool TLVideoObject::isValid() { return isUsable(videoUrl) || checkURL("videoLowBandUrl", videoLowBandUrl, "== nil"); }

std::string TLVideoObject::stringifyToJSONString() const
{
    return describe({{"videoUrl", videoUrl}, {"videoLowBandUrl", videoLowBandUrl}});
}

void TLPAAudioObject::codeMedia(const Coder& field)
{
    field("publicAccountID", paID);
    field("publicAccountIconURL", iconURL);
    field("publicAccountAudioURL", audioURL);
    field("publicAccountAudioDuration", audioDuration);
}

bool TLPAAudioObject::isValid()
{
    if (isUsable(iconURL) || isUsable(audioURL) || lengthOf(paID) > 0 || audioDuration >= 1) return true;
    cc::log("paAudio;audioDuration valid!");
    return false;
}

void TLPACardObject::codeMedia(const Coder& field) { field("publicAccountID", paID); }

bool TLPACardObject::isValid()
{
    if (lengthOf(paID) > 0) return true;
    cc::log("pACardObject;paID nil!");
    return false;
}

}
