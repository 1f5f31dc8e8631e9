#pragma once

#include "platform/Platform.h"
#include "platform/Sharing.h"
#include "platform/Store.h"
#include "platform/System.h"

namespace platform {

/// What a game uses of the phone beyond what the engine needs: its store, its other applications, facts about it.
class Phone {
public:
    static std::unique_ptr<Phone> create(Platform& platform);   // which must outlive it
    virtual ~Phone() = default;

    virtual System& system() = 0;
    virtual Store& store() = 0;
    virtual Pasteboard& pasteboard() = 0;
    virtual Applications& applications() = 0;
    virtual ChatLibrary& chat() = 0;
    virtual MicroblogLibrary& microblog() = 0;
};

}
