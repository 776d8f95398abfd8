// The flag over the guild house: the guild's banner and name, or the boss that waits to be fought.
#pragma once

#include "Classes/Net/GuildRecord.h"
#include "engine/base/Ref.h"

class D_Canvas;
class INode;
struct T_CorpsBannerInfo;

class GuildBanner {
public:
    // On the house's node. The guild's own members see the boss: true when there is one.
    bool update(INode& house, const MSG_RESP_CONSORTIAMYSELF& guild, bool mine);

private:
    void build(INode& house);
    void fly(const T_CorpsBannerInfo& banner);
    void stopGlow();
    void showBoss(bool open);

    engine::Weak<D_Canvas> m_canvas;  // the house's child
    float m_scale = 1;
    int m_banner = 0;  // that flies; 0: none
    int m_glow[2] = {-1, -1};
};
