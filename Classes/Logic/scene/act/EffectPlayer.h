// Effects of the whole map.
#pragma once

#include "Classes/Platform/base/NotBuilt.h"

class INode;

class EffectPlayer {
public:
    static EffectPlayer* GetInstance() {
        static EffectPlayer player;
        return &player;
    }
    void Play(INode*, int) { NOT_BUILT("EffectPlayer::Play"); }
};
