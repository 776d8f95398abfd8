// A push button with a title and a picture for each of its states.
#pragma once

#include <optional>
#include <string>

#include "engine/render/NineSlice.h"
#include "engine/scene/Touch.h"
#include "engine/text/Label.h"

namespace engine {

class Button : public Node, public TouchDelegate {
public:
    enum State { Normal, Highlighted, Disabled, Selected };
    static constexpr int States = Selected + 1;

    static Button* create(const std::string& title, const std::string& font, float size);

    // `state` is a State. A state without a title, colour or picture of its own uses those of Normal.
    void setTitle(const std::string& title, int state);
    std::string getTitle();  // the title that is shown
    void setTitleColor(Color3 color, int state);
    void setTitleSize(float size, int state);
    void setPicture(NineSlice* picture, int state);
    // A width or height of 0 is replaced by that of the title or picture, whichever is larger.
    void setPreferredSize(Size size);

    void setTouchPriority(int priority);                  // lower priorities get a touch first
    void setPressZoom(bool zoom) { m_pressZoom = zoom; }  // whether the button grows while it is pressed
    void setEnabled(bool enabled);
    bool isEnabled() const { return m_state != Disabled; }
    void setSelected(bool selected);  // sets the state without a finger on the button: `Selected` or `Normal`

    void onTouchDown(Callback<void(Node*)> callback) { m_touchDown = std::move(callback); }
    void onTouchUpInside(Callback<void(Node*)> callback) { m_touchUpInside = std::move(callback); }

    void onEnter() override;
    void onExit() override;
    bool touchBegan(Touch* touch) override;
    void touchMoved(Touch* touch) override;
    void touchEnded(Touch* touch) override;
    void touchCancelled(Touch* touch) override;

private:
    struct Look {
        std::optional<std::string> title;
        std::optional<Color3> color;
        float size = 0;
        Ptr<NineSlice> picture;
    };
    bool isInside(Touch* touch) const;
    void show(State state);
    void letGo();  // shows the button as it is without a finger on it
    void zoom(bool pressed);
    void layOut();

    Look m_looks[States];
    Ptr<Label> m_label;
    Ptr<NineSlice> m_picture;
    Size m_preferred;
    State m_state = Normal;
    State m_resting = Normal;  // the state of the enabled button without a finger on it
    int m_priority = 0;
    bool m_pressZoom = true;
    bool m_zoomed = false;
    Point m_ownScale;  // the scale that the button had before it was pressed
    Callback<void(Node*)> m_touchDown, m_touchUpInside;
};

}  // namespace engine
