// Clouds that cover the screen from all sides while the map behind them changes, and then leave.
#pragma once

#include <array>
#include <vector>

#include "Classes/UI/Base/BaseFrame.h"
#include "engine/render/Sprite.h"

class InterludeCloudFrame : public BaseFrame {
public:
    InterludeCloudFrame() : BaseFrame("interlude_cloud.xml") {}
    static InterludeCloudFrame* Instance() { return single<InterludeCloudFrame>(); }

    // Calls `covered` when the clouds cover the screen. Does nothing while they are already shown.
    void PlayStart(const engine::Callback<void()>& covered);
    bool IsPlayingStart() const { return IsShow() && m_closing; }
    // Lets the clouds leave; if they are still coming in, as soon as they cover the screen.
    void PlayEnd();
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;

private:
    static constexpr size_t Groups = 8;
    struct Group {  // clouds that move together
        engine::Ptr<engine::Node> node;
        std::vector<engine::Ptr<engine::Sprite>> clouds;
        engine::Point outside, inside;  // positions of `node` before and while they cover the screen
    };
    void _playStart();          // lets the clouds come in
    void _playStartCallback();  // called when the clouds cover the screen
    void _playEndCallback();    // called when the clouds have left
    void stopClouds();

    std::array<Group, Groups> m_groups;
    bool m_closing = false,       // the clouds are coming in
        m_opening = false,        // the clouds are leaving
        m_openRequested = false;  // the clouds leave as soon as they cover the screen
    engine::Callback<void()> m_covered;
};
