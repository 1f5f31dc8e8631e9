#include "app/sharing/tessel/TLAPIManager.h"

#include "engine/base/Log.h"
#include "engine/file/FileUtils.h"

using platform::Dictionary;
using platform::lookUp;

namespace app {
namespace {

constexpr char recordType[] = "pasteBoardDataType";
constexpr char messageKey[] = "dictInfoData";
constexpr char copiedTextKey[] = "dictInfoTempPasteStr";   // the text that the player had copied
constexpr char applicationsKey[] = "dictInfoApp";          // name and icon of each application that has sent a request

std::string urlOf(const std::string& scheme) { return scheme + "://product=tessel"; }

/// Empty for an unknown type of message.
std::string receiverOf(const TLMessage& message)
{
    switch (message.type) {
    case TLMessage::sendMessageReq:
    case TLMessage::sendOAuthReq: return TLAPIManager::tesselID;
    case TLMessage::showMessageResp: return "tessel";
    case TLMessage::showMessageReq:
    case TLMessage::sendMessageResp:
    case TLMessage::sendOAuthResp: return *message.toAppID;
    default: return {};
    }
}

/// The highest icon whose width and height are below 160 points.
std::optional<SharedImage> chooseIcon(const std::vector<std::string>& names)
{
    auto* files = cc::FileUtils::getInstance();
    std::optional<SharedImage> chosen;
    float chosenHeight = 0;
    for (auto& name : names) {
        const std::string file = files->isFileExist(name) ? name : name + ".png";
        if (!files->isFileExist(file)) continue;
        auto icon = SharedImage::decode(files->getDataFromFile(file).bytes(), file);
        if (!icon) continue;
        const float scale = name.find("@3x") != name.npos ? 3 : name.find("@2x") != name.npos ? 2 : 1;
        const float width = icon->width() / scale, height = icon->height() / scale;
        if (width >= 160 || height >= 160 || height <= chosenHeight) continue;
        chosen = std::move(icon);
        chosenHeight = height;
    }
    return chosen;
}

std::optional<TLShareAppInfo> infoOf(const Dictionary& applications, const std::string& id)
{
    const auto entry = lookUp<Dictionary>(applications, id);
    if (!entry) return std::nullopt;
    const auto icon = lookUp<platform::Bytes>(*entry, "appIcon");
    return TLShareAppInfo{id, lookUp<std::string>(*entry, "appName").value_or(""),
        icon ? SharedImage::decode(*icon, "appIcon") : std::nullopt};
}

}

TLAPIManager::TLAPIManager(const Config& config, platform::Phone& phone)
    : _config(config),
      _pasteboard(phone.pasteboard()),
      _applications(phone.applications()),
      _logger(config, phone.system())
{
    makeCurrent();
}

bool TLAPIManager::registerApp(const std::string& id)
{
    _isTesselApp = id == reservedKey;
    _appID = _isTesselApp ? tesselID : id;
    return true;
}

bool TLAPIManager::canOpen(const std::string& scheme) const { return _applications.canOpenURL(urlOf(scheme)); }

bool TLAPIManager::open(const std::string& scheme) { return _applications.openURL(urlOf(scheme)); }

bool TLAPIManager::handleOpenURL(const std::string& url, TLApiDelegate& delegate)
{
    if (_appID.empty()) {
        cc::log(" appID setting error, need register app first!");
        return false;
    }
    if (!url.starts_with(_appID)) return false;
    const auto message = getMessageFromPasteBoard();
    if (auto* request = dynamic_cast<TLBaseReq*>(message.get())) delegate.onReceiveRequest(*request);
    if (auto* response = dynamic_cast<TLBaseResp*>(message.get())) delegate.onReceiveResponse(*response);
    return bool(message);
}

void TLAPIManager::setCacheDelegate(TLAppCacheDelegate* delegate)
{
    _cacheDelegate = delegate;
    if (_cacheDelegate) saveAppInfos();
}

std::optional<TLShareAppInfo> TLAPIManager::infoFromAppID(const std::string& id)
{
    const auto info = infoOf(lookUp<Dictionary>(readRecord(), applicationsKey).value_or(Dictionary()), id);
    if (info && _cacheDelegate) _cacheDelegate->saveAppInfo(*info);
    return info;
}

void TLAPIManager::log(const std::string& reason, const TLObject* related, bool fromWap)
{
    _logger.send(reason, related, _appID, fromWap);
}

bool TLAPIManager::send(TLMessage& message, bool withAppInfo)
{
    if (message.fromAppID.value_or("").empty() || message.toAppID.value_or("").empty()) {
        cc::log("%s lacks its sender or its receiver: is the application registered?", message.className());
        return false;
    }
    try {
        if (!message.isValid()) return false;
        setMessageToPasteBoard(message, withAppInfo);
        const std::string receiver = receiverOf(message);
        return !receiver.empty() && open(receiver);
    } catch (const std::exception& exception) {
        log(exception.what(), nullptr);
        return false;
    }
}

void TLAPIManager::setMessageToPasteBoard(TLMessage& message, bool withAppInfo)
{
    Dictionary record = readRecord();
    record[messageKey] = message.encodeToNSDict();
    if (const std::string copied = _pasteboard.text(); !copied.empty()) record[copiedTextKey] = copied;
    if (withAppInfo) {
        Dictionary applications = lookUp<Dictionary>(record, applicationsKey).value_or(Dictionary());
        applications[_appID] = getAppRegisterInfoDic();
        record[applicationsKey] = std::move(applications);
    }
    _pasteboard.setItem(recordType, std::move(record));
}

std::unique_ptr<TLMessage> TLAPIManager::getMessageFromPasteBoard()
{
    Dictionary record = readRecord();
    const auto pending = lookUp<Dictionary>(record, messageKey);
    if (!pending) return nullptr;

    // The player gets the copied text back, unless the pasteboard still has data about applications.
    record.erase(messageKey);
    const std::string copied = lookUp<std::string>(record, copiedTextKey).value_or("");
    if (copied.empty() || record.contains(applicationsKey)) _pasteboard.setItem(recordType, std::move(record));
    else _pasteboard.setText(copied);

    auto message = TLMessage::create(int(lookUp<std::int64_t>(*pending, "type").value_or(0)));
    if (message) message->decodeFromNSDict(*pending);
    return message;
}

Dictionary TLAPIManager::getAppRegisterInfoDic() const
{
    if (_config.name.empty()) return {};
    Dictionary info{{"appName", _config.name}, {"appID", _appID}};
    auto icon = chooseIcon(_config.icons);
    for (const char* usual : {"Icon@2x", "Icon"})
        if (!icon) icon = chooseIcon({usual});
    if (const auto jpeg = icon ? icon->jpeg(1) : std::nullopt) info["appIcon"] = *jpeg;
    return info;
}

void TLAPIManager::saveAppInfos()
{
    Dictionary record = readRecord();
    const auto applications = lookUp<Dictionary>(record, applicationsKey);
    if (!applications) return;
    std::vector<TLShareAppInfo> infos;
    for (auto& [id, entry] : *applications) {
        if (_cacheDelegate->appInfoCached(id)) continue;
        if (auto info = infoOf(*applications, id)) infos.push_back(std::move(*info));
    }
    if (!_cacheDelegate->saveAppInfos(infos)) return;
    record.erase(applicationsKey);
    _pasteboard.setItem(recordType, std::move(record));
}

Dictionary TLAPIManager::readRecord() const { return _pasteboard.item(recordType).value_or(Dictionary()); }

}
