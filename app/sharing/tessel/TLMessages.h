// The requests that an application and Tessel send each other, and the responses to them.
#pragma once

#include "app/sharing/tessel/TLMediaMessage.h"

namespace app {

/// The constructor sets the registered application as the sender, and Tessel as the receiver. If Tessel is the sender,
/// the receiver is empty.
struct TLMessage : TLObject {
    enum Type : int {
        sendMessageReq = 1,
        showMessageReq,
        sendMessageResp,
        showMessageResp,
        sendOAuthReq,
        sendOAuthResp
    };
    static std::unique_ptr<TLMessage> create(int type);   // null for an unknown type

    void codeFields(const Coder& field) override;
    bool isValid() override { return true; }

    int type;
    Text fromAppID, toAppID;

protected:
    TLMessage(const char* className, int type);
};

struct TLBaseReq : TLMessage {
protected:
    using TLMessage::TLMessage;
    static void codeMessage(const Coder& field, std::optional<TLMediaMessage>& message);
};

struct TLBaseResp : TLMessage {
    void codeFields(const Coder& field) override;

    int code = 0;   // 0 means success
    Text errDescription;

protected:
    using TLMessage::TLMessage;
};

/// Shares a text, or a media message with a comment.
struct SendMessageToTLReq : TLBaseReq {
    SendMessageToTLReq() : TLBaseReq("SendMessageToTLReq", sendMessageReq) {}
    void codeFields(const Coder& field) override;
    bool isValid() override;   // also removes `message` from a text, and `text` from a message
    std::string stringifyToJSONString() const override;

    bool bText = false;
    Text text, comment;
    std::optional<TLMediaMessage> message;
    int scene = 0;
};

struct SendMessageToTLResp : TLBaseResp {
    SendMessageToTLResp() : TLBaseResp("SendMessageToTLResp", sendMessageResp) {}
};

/// Tessel's request to an application to show something that it has shared before.
struct ShowMessageFromTLReq : TLBaseReq {
    ShowMessageFromTLReq() : TLBaseReq("ShowMessageFromTLReq", showMessageReq) {}
    void codeFields(const Coder& field) override;

    std::optional<TLMediaMessage> message;
};

struct ShowMessageFromTLResp : TLBaseResp {
    ShowMessageFromTLResp() : TLBaseResp("ShowMessageFromTLResp", showMessageResp) {}
    void codeFields(const Coder& field) override { TLMessage::codeFields(field); }   // Tessel doesn't expect a result
};

/// Asks Tessel to log in the player with a Tessel account.
struct SendOAuthToTLReq : TLBaseReq {
    SendOAuthToTLReq() : TLBaseReq("SendOAuthToTLReq", sendOAuthReq) {}
    void codeFields(const Coder& field) override;

    Text scope, state;
};

struct SendOAuthToTLResp : TLBaseResp {
    SendOAuthToTLResp() : TLBaseResp("SendOAuthToTLResp", sendOAuthResp) {}
    void codeFields(const Coder& field) override;

    Text authCode, state;
    std::int64_t exprieSeonds = 0;
};

}
