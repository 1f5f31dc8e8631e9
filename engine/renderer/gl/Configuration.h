#pragma once

#include "engine/base/Value.h"

namespace cc {

/// "name version" of the engine.
const char* engineVersion();

/// The abilities of the GPU, and settings of the engine.
class Configuration {
public:
    static Configuration* getInstance();
    static void destroyInstance();

    void gatherGPUInfo();   // needs a GL context
    bool checkForGLExtension(const std::string& name) const;
    Value getValue(const std::string& key, const Value& defaultValue = Value::Null) const;
    std::string getInfo() const;

    int getMaxTextureSize() const { return _maxTextureSize; }
    bool supportsNPOT() const { return _supportsNPOT; }
    bool supportsPVRTC() const { return _supportsPVRTC; }
    bool supportsETC() const { return false; }   // ETC1 images are always decoded by the CPU
    bool supportsS3TC() const { return _supportsS3TC; }
    bool supportsATITC() const { return _supportsATITC; }
    bool supportsBGRA8888() const { return _supportsBGRA8888; }
    bool supportsShareableVAO() const { return _supportsShareableVAO; }

private:
    Configuration();

    int _maxTextureSize = 0;
    bool _supportsPVRTC = false, _supportsETC1 = false, _supportsS3TC = false, _supportsATITC = false;
    bool _supportsNPOT = false, _supportsBGRA8888 = false, _supportsDiscardFramebuffer = false,
         _supportsShareableVAO = false;
    std::string _glExtensions;
    ValueMap _valueDict;
};

}
