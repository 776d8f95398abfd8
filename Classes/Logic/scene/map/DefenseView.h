// Colours the margins around buildings. It is drawn under all buildings and units.
#pragma once

#include "Classes/Logic/scene/map/DefenseInfo.h"
#include "Classes/Logic/scene/map/MapInfo.h"
#include "engine/base/Callback.h"
#include "engine/render/SpriteBatch.h"

// `DefenseViewManager` makes the views.
class DefenseView : public engine::SpriteBatch {
public:
    static constexpr const char* RedPicture = "map/FillAreaRed.png.pvr.ccz";
    static constexpr const char* WhitePicture = "map/FillAreaWhite.png.pvr.ccz";
    explicit DefenseView(const std::string& picture);
    // Puts tiles on the cells that belong to a margin and to nothing else. The view's origin is the middle of
    // the area.
    void show(const DefenseInfo& info, const AreaInfo& area);
    bool isFading() const { return m_fadeSpeed != 0; }
    // Fades in from the opacity `startAlpha` to 255, then fades out, and calls `ended`. With a `startAlpha`
    // of 255 it only fades out. `seconds` is the time from 0 to 255, or back.
    void SetFadeOutCallback(float seconds, const engine::Callback<void()>& ended, float startAlpha);
    // Shows the view at full opacity until it is faded out or removed.
    void stay();

private:
    void setAlpha(float alpha);
    void fade(float dt);

    float m_alpha = 255;
    float m_fadeSpeed = 0;  // change of `m_alpha` per second; 0: not fading
    engine::Callback<void()> m_ended;
};

class DefenseViewManager {
public:
    static DefenseViewManager* GetInstance();

    // Returns a new, white view.
    DefenseView* GetSelfDefenseView(const DefenseInfo& info, const AreaInfo& area);
    // Returns the red view, which is made once and not updated until `Clear`.
    DefenseView* GetBattleDefenseView(const DefenseInfo& info, const AreaInfo& area);
    void Clear() { m_battle = nullptr; }

private:
    engine::Ptr<DefenseView> m_battle;
};
