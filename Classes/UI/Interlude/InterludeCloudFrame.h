// Clouds come in from all sides, the map beneath is exchanged, and they go again.
#pragma once

#include <array>

#include "Classes/UI/Base/BaseFrame.h"
#include "engine/render/Sprite.h"

class InterludeCloudFrame : public BaseFrame {
public:
    InterludeCloudFrame() : BaseFrame("interlude_cloud.xml") {}
    static InterludeCloudFrame* Instance() { return single<InterludeCloudFrame>(); }

    // Calls when everything is covered. Nothing while they are there already.
    void PlayStart(const engine::Callback<void()>& covered);
    bool IsPlayingStart() const { return IsShow() && m_closing; }
    // While they are still coming they go as soon as they have arrived.
    void PlayEnd();
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;

private:
    static constexpr size_t Groups = 8;
    struct Group {
        engine::Ptr<engine::Node> node;
        std::vector<engine::Ptr<engine::Sprite>> clouds;
        engine::Point outside, inside;
    };
    void _playStart();
    void _playStartCallback();
    void _playEndCallback();
    void stopClouds();

    std::array<Group, Groups> m_groups;
    bool m_closing = false, m_opening = false, m_openRequested = false;
    engine::Callback<void()> m_covered;
};
