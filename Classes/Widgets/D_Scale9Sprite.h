// The stretched picture behind a screen or an edit box. It takes the touches on its area, so that the map
// below doesn't get them.
#pragma once

#include "Classes/Widgets/Picture.h"
#include "engine/render/NineSlice.h"
#include "engine/scene/Touch.h"

class D_Scale9Sprite : public engine::NineSlice, public engine::TouchDelegate {
public:
    // Null if the picture is missing.
    static D_Scale9Sprite* create(const Picture& picture);

    void onEnter() override;
    void onExit() override;
    bool touchBegan(engine::Touch* touch) override;
    void touchEnded(engine::Touch*) override {}
};
