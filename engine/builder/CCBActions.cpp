#include "engine/builder/CCBActions.h"

#include "engine/audio/SimpleAudioEngine.h"

namespace ccb {

void CCBSetSpriteFrame::show(cc::Node& node, cc::SpriteFrame* frame)
{
    auto* sprite = dynamic_cast<cc::Sprite*>(&node);
    if (sprite && frame) sprite->setSpriteFrame(frame);
}

void CCBSoundEffect::act() { ccaudio::SimpleAudioEngine::getInstance()->playEffect(_file); }

}
