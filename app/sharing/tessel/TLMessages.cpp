#include "app/sharing/tessel/TLMessages.h"

#include "app/sharing/tessel/TLAPIManager.h"

namespace app {

std::unique_ptr<TLMessage> TLMessage::create(int type)
{
    switch (type) {
    case sendMessageReq: return std::make_unique<SendMessageToTLReq>();
    case showMessageReq: return std::make_unique<ShowMessageFromTLReq>();
    case sendMessageResp: return std::make_unique<SendMessageToTLResp>();
    case showMessageResp: return std::make_unique<ShowMessageFromTLResp>();
    case sendOAuthReq: return std::make_unique<SendOAuthToTLReq>();
    case sendOAuthResp: return std::make_unique<SendOAuthToTLResp>();
    default: return nullptr;
    }
}

void TLMessage::codeFields(const Coder& field)
{
    field("type", type);
    field("fromAppID", fromAppID);
    field("toAppID", toAppID);
}

TLMessage::TLMessage(const char* className, int type) : TLObject(className), type(type)
{
    const TLAPIManager& manager = TLAPIManager::sharedManager();
    if (!manager.appID().empty()) fromAppID = manager.appID();
    if (!manager.isTesselApp()) toAppID = TLAPIManager::tesselID;
}

void TLBaseReq::codeMessage(const Coder& field, std::optional<TLMediaMessage>& message)
{
    std::optional<platform::Dictionary> inner;
    if (field.to && message) inner = message->encodeToNSDict();
    field("message", inner);
    if (field.from && inner) message.emplace().decodeFromNSDict(*inner);
}

void TLBaseResp::codeFields(const Coder& field)
{
    TLMessage::codeFields(field);
    field("code", code);
    field("errDescription", errDescription);
}

void SendMessageToTLReq::codeFields(const Coder& field)
{
    TLBaseReq::codeFields(field);
    field("bText", bText);
    field("text", text);
    field("comment", comment);
    field("scene", scene);
    codeMessage(field, message);
}

bool SendMessageToTLReq::isValid()
{
    if (bText) {
        message.reset();
        return text ? checkLength("text;", lengthOf(text), longestText) : fail("text == nil");
    }
    text.reset();
    return message && message->isValid();
}

std::string SendMessageToTLReq::stringifyToJSONString() const
{
    return describe({{"text", text}, {"scene", std::to_string(scene)}});
}

void ShowMessageFromTLReq::codeFields(const Coder& field)
{
    TLBaseReq::codeFields(field);
    codeMessage(field, message);
}

void SendOAuthToTLReq::codeFields(const Coder& field)
{
    TLBaseReq::codeFields(field);
    field("scope", scope);
    field("state", state);
}

void SendOAuthToTLResp::codeFields(const Coder& field)
{
    TLBaseResp::codeFields(field);
    field("authCode", authCode);
    field("state", state);
    field("exprieSeonds", exprieSeonds);
}

}
