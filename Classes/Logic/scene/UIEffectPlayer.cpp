#include "Classes/Logic/scene/UIEffectPlayer.h"

#include "Classes/Platform/base/NotBuilt.h"

UIEffectPlayer* UIEffectPlayer::GetInstance() {
    static UIEffectPlayer player;
    return &player;
}

int UIEffectPlayer::PlayEffect(int, engine::Node*, std::function<void()>) {
    NOT_BUILT("UIEffectPlayer::PlayEffect");
    return -1;
}

void UIEffectPlayer::StopEffect(int) {}
