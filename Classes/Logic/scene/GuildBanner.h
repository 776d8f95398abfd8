// The flag over the guild house: it shows the guild's banner, or the boss that can be fought.
#pragma once

#include "Classes/Net/GuildRecord.h"
#include "engine/base/Ref.h"

class D_Canvas;
class INode;
struct T_CorpsBannerInfo;

class GuildBanner {
public:
    static constexpr int Tag = 10005;  // tag of the flag among the house's children

    // Updates the flag on the house's node. `mine`: the house is in the player's own town. The boss is shown
    // only there; returns whether it is shown.
    bool update(INode& house, const MSG_RESP_CONSORTIAMYSELF& guild, bool mine);

private:
    void build(INode& house);
    void showBanner(const T_CorpsBannerInfo& banner);
    void stopGlow();
    void showBoss(bool open);

    engine::Weak<D_Canvas> m_canvas;  // a child of the house
    float m_scale = 1;                // makes up for the house's scale, which enlarges its children
    int m_banner = 0;                 // id of the banner in its picture; 0: none
    // Handles of the effects that let the banner glow, for `UIEffectPlayer`; -1: none.
    int m_glow[2] = {-1, -1};
};
