#include "Classes/UI/Base/Effects.h"

#include <algorithm>
#include <utility>

#include "Classes/Logic/scene/UIEffectPlayer.h"

int Effects::add(int effect, engine::Node* on, std::function<void(int)> ended) {
    return add(effect, on, ended, {});
}

int Effects::add(int effect, engine::Node* on, const EffectOptions& options) {
    return add(effect, on, {}, options);
}

int Effects::add(int effect, engine::Node* on, const std::function<void(int)>& ended,
                 const EffectOptions& options) {
    UIEffectPlayer& player = *UIEffectPlayer::GetInstance();
    std::erase_if(m_handles, [&](int handle) { return !player.IsPlaying(handle); });
    const int handle = player.PlayEffect(effect, on, ended, options);
    if (handle >= 0) m_handles.push_back(handle);
    return handle;
}

void Effects::stop() {
    for (int handle : std::exchange(m_handles, {}))
        UIEffectPlayer::GetInstance()->StopEffect(handle, UIEffectPlayer::Quietly);
}

bool Effects::isPlaying() const {
    return std::ranges::any_of(m_handles,
                               [](int handle) { return UIEffectPlayer::GetInstance()->IsPlaying(handle); });
}
