#pragma once

#include "platform/Platform.h"
#include "platform/Sharing.h"
#include "platform/Store.h"
#include "platform/System.h"

namespace platform {

/// Services of the phone that games use, but not the engine itself: the store, other applications, and information
/// about the device.
class Phone {
public:
    static std::unique_ptr<Phone> create(Platform& platform);   // the platform must outlive the phone
    virtual ~Phone() = default;

    virtual System& system() = 0;
    virtual Store& store() = 0;
    virtual Pasteboard& pasteboard() = 0;
    virtual Applications& applications() = 0;
    virtual ChatLibrary& chat() = 0;
    virtual MicroblogLibrary& microblog() = 0;
};

}
