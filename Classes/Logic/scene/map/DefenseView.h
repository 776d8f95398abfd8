// Tints the ground around buildings, on which no troops may land. It lies under everything that stands there.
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
    // Up to full strength and down to nothing, each in so many seconds; from 255 only down.
    bool isFading() const { return m_step != 0; }
    void SetFadeOutCallback(float seconds, const engine::Callback<void()>& ended, float startAlpha);
    // At full strength, until it is taken away.
    void stay();

private:
    void setAlpha(float alpha);
    void fade(float dt);

    float m_alpha = 255, m_step = 0;  // a second
    engine::Callback<void()> m_ended;
};

class DefenseViewManager {
public:
    static DefenseViewManager* GetInstance();

    // White, and new each time.
    DefenseView* GetSelfDefenseView(const DefenseInfo& info, const AreaInfo& area);
    // Red, and kept as it was first shown until Clear.
    DefenseView* GetBattleDefenseView(const DefenseInfo& info, const AreaInfo& area);
    void Clear() { m_battle = nullptr; }

private:
    engine::Ptr<DefenseView> m_battle;
};
