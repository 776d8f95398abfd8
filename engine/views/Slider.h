// A thumb that is dragged along a track to choose a number.
#pragma once

#include "engine/render/Sprite.h"
#include "engine/scene/Touch.h"

namespace engine {

class Slider : public Node, public TouchDelegate {
public:
    // The second picture covers the track up to the thumb.
    static Slider* create(const std::string& track, const std::string& covered, const std::string& thumb);

    void setRange(float least, float most);
    void setValue(float value);  // limits the value to the range, and calls the function of `onChange`
    float getValue() const { return m_value; }
    void onChange(Callback<void(Node*)> callback) { m_changed = std::move(callback); }

    void onEnter() override;
    void onExit() override;
    bool touchBegan(Touch* touch) override;
    void touchMoved(Touch* touch) override;
    void touchEnded(Touch* touch) override { touchMoved(touch); }

private:
    Sprite *m_covered = nullptr, *m_thumb = nullptr;
    float m_least = 0, m_most = 1, m_value = 0;
    Callback<void(Node*)> m_changed;
};

}  // namespace engine
