#include "app/sharing/tessel/TLMediaMessage.h"

namespace app {

void TLMediaMessage::setThumbImage(const SharedImage& image)
{
    if (auto jpeg = image.jpeg(0.75f)) thumbData = std::move(jpeg);
}

void TLMediaMessage::codeFields(const Coder& field)
{
    field("title", title);
    field("description", description);
    field("thumbData", thumbData);

    std::optional<platform::Dictionary> inner;
    if (field.to && mediaObject) inner = mediaObject->encodeToNSDict();
    field("mediaObject", inner);
    if (!field.from || !inner) return;
    if (auto object = TLMediaObject::create(platform::lookUp<std::int64_t>(*inner, "mediaType").value_or(0)))
        mediaObject = std::move(object);
    if (mediaObject) mediaObject->decodeFromNSDict(*inner);
}

bool TLMediaMessage::isValid()
{
    const std::string media = mediaObject ? mediaObject->kind().mediaName : "";
    if (!checkLength(media + " title ", lengthOf(title), 512)) return false;
    if (!checkLength(media + " description ", lengthOf(description), 1024)) return false;
    if (!checkLength(media + " thumbData ", lengthOf(thumbData), 65536)) return false;
    if (media == "image" && !thumbData) return fail("image thumbData == nil");
    return !mediaObject || mediaObject->isValid();
}

}
