#include "Classes/UI/Guild/MyConsortiaCheckInAlertFrame.h"

#include "Classes/Data/GuildTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/Layers.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_ResImage.h"

namespace {

enum : uint32_t { TextTitle = 1826, TextFor = 1827 };
constexpr float OneReward = 230, MoreRewards = 150;  // x of the first reward

}  // namespace

void MyConsortiaCheckInAlertFrame::_initUI() {
    GuildPopFrame::_initUI();
    if (layout()) layout()->ZOrder(AboveOtherWindows);
    onClick("CanvasMain.SubMitCanvas", [this] { closeToCaller(); });
}

void MyConsortiaCheckInAlertFrame::_setText() {
    GuildPopFrame::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("CanvasMain.TipLabel", TextFor);
    setText("CanvasMain.SubMitCanvas.Label", Texts::Ok);
}

void MyConsortiaCheckInAlertFrame::_initData() {
    GuildPopFrame::_initData();
    auto* list = get<D_ListBox>("CanvasMain.RewardListBox");
    list->RemoveAll();
    const auto& rewards = guildTables().guildCheckInRewards();
    placeFromStart(list, rewards.size() == 1 ? OneReward : MoreRewards);
    for (const T_ConsortiaCheckInReward& reward : rewards) {
        auto* row = list->Append()->Find<D_Canvas>("ItemCanvas");
        row->Find<D_ResImage>("ImgBkg")->SetResID(reward.kind == reward.ForGuild ? Resource::GuildWealth
                                                                                 : Resource::OwnPledges);
        row->SetText("Label", std::to_string(reward.amount));
    }
}
