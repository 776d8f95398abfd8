// Colours the margins around buildings. It is drawn under all buildings and units.
#pragma once

#include "Classes/Logic/scene/map/DefenseInfo.h"
#include "Classes/Logic/scene/map/MapInfo.h"
#include "engine/base/Callback.h"
#include "engine/render/SpriteBatch.h"

class DefenseView : public engine::SpriteBatch {
public:
    static constexpr const char* InBattle = "map/FillAreaRed.png.pvr.ccz";
    explicit DefenseView(const std::string& picture);
    void show(const DefenseInfo& info, const AreaInfo& area);
    bool isFading() const { return m_step != 0; }
    // Fades in to full opacity and then out, each in `seconds`, beginning at `startAlpha`; from 255 it only
    // fades out.
    void SetFadeOutCallback(float seconds, const engine::Callback<void()>& ended, float startAlpha);
    // Shows it at full opacity without an end.
    void stay();

private:
    void setAlpha(float alpha);
    void fade(float dt);

    float m_alpha = 255, m_step = 0;  // change per second; 0: not fading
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
