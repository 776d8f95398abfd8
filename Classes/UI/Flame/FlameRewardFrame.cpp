#include "Classes/UI/Flame/FlameRewardFrame.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Flame/Flame.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Canvas.h"

namespace {
enum : uint32_t { TextTitle = 1517 };
}  // namespace

void FlameRewardFrame::Show(const MSG_RESP_FLAME_REWARD& reward, FormBase* caller) {
    m_reward = reward;
    if (IsShow())
        _initData();
    else
        GuildPopFrame::Show(caller);
}

void FlameRewardFrame::_initUI() {
    GuildPopFrame::_initUI();
    if (layout()) layout()->ZOrder(AboveOtherWindows);
    onClick("SubMitCanvas", [this] { closeToCaller(); });
}

void FlameRewardFrame::_setText() {
    GuildPopFrame::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("SubMitCanvas.Label", Texts::Ok);
}

void FlameRewardFrame::_initData() {
    GuildPopFrame::_initData();
    const Flame::Reward reward{.honor = m_reward.honor, .keepsakes = m_reward.keepsakes};
    showRewards(get<D_Canvas>("Rewards"), reward.goods(), this);
}
