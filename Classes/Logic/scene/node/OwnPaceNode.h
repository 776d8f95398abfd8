// A node that ignores requested durations, and plays at its own speed.
#pragma once

#include "Classes/Logic/Object/INode.h"

class OwnPaceNode : public INode {
public:
    void Play(int status) override = 0;
    void Play(int status, float) override { Play(status); }
    void Play(int status, float, bool) override { Play(status); }
};
