// Short animations on screens, as the screens call them. Not built yet.
#pragma once

#include <functional>

namespace engine {
class Node;
}

class UIEffectPlayer {
public:
    static UIEffectPlayer* GetInstance();

    // A handle for StopEffect; -1 for an effect that there isn't, which never reports its end.
    int PlayEffect(int effect, engine::Node* parent, std::function<void()> ended = {});
    void StopEffect(int handle);
};
