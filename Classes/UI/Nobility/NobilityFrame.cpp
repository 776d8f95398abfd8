#include "Classes/UI/Nobility/NobilityFrame.h"

#include "Classes/Data/ItemTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Net/NetCenter/NobilityMessages.h"
#include "Classes/Net/NetCenter/TasksMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/TipFrames.h"
#include "Classes/UI/Nobility/NobilityInfoPopFrame.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "Classes/Widgets/D_UI.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int WaitingGlow = 95, RowGlow = 182, BoxSound = 1046;
constexpr int PressPower = 24, GoblinBonus = 38;  // explanations in ResTip.xml that a tap shows
constexpr size_t MostFeatures = 2;                // how many features of a rank are shown
enum : uint32_t { TextTitle = 34185, TextRules = 34984 };

const T_NobilityInfo* ownRank() { return GetMainPlayer()->GetNobilibyInfo(); }
bool isBoxTaken() { return GetMainPlayer()->GetNobilityGainAward() == 1; }

void showTitle(D_Canvas* canvas, const T_NobilityInfo& rank) {
    canvas->SetPicture("ImgIcon", rank.Icon);
    canvas->SetPicture("ImgIconNum", rank.Icon1);
    canvas->SetText("LabelName", GetTextInfo(uint32_t(rank.RankId)));
}

}  // namespace

void NobilityFrame::_initUI() {
    FormBase::_initUI();
    find(m_ranks, "CanvsMain.NobilityListBox");
    show("BtnGuideHelp", false);
    onClick("CanvsMain.ImgBox", [this] { takeDailyBox(); });
    onClick("CanvsMain.ImgGift", [] {
        if (ownRank() && !ownRank()->package.empty())
            NobilityInfoPopFrame::Instance()->ShowGift(ownRank()->index);
    });
    onClick("CanvsMain.ImgHelp", [this] {
        TipInfoPopFrame::Instance()->Show(TipTitleAndText, GetTextInfo(TextTitle), GetTextInfo(TextRules),
                                          this);
    });
    onClick("BtnGuideHelp", [] { Screens::show("GuideFrameStaticHelp"); });
}

void NobilityFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("BtnGuideHelp.txt", Texts::Help);
}

void NobilityFrame::_initData() {
    FormBase::_initData();
    RequesCompleteActiveTask(TaskToSeeRanks);
    GameFrame::Instance()->ClearTip(GameFrame::HandToPower);
    UpdateNobility();
    // Scrolls to the player's rank.
    const T_NobilityInfo* rank = ownRank();
    if (!rank || !m_ranks->Count()) return;
    const float rowHeight = m_ranks->Data(0)->getContentSize().height;
    const float fromRankToEnd = rowHeight * float(m_ranks->Count() - rank->index);
    m_ranks->AdjustViewOffset({0, std::min(0.f, m_ranks->getContentSize().height - fromRankToEnd)});
}

void NobilityFrame::UpdateNobility() {
    if (!layout() || !ownRank()) return;
    showHeader();
    showRanks();
}

// --- The player's rank, and its daily reward

void NobilityFrame::showHeader() {
    const T_NobilityInfo& rank = *ownRank();
    const T_NobilityInfo* next = itemTables().GetNobilityInfo(rank.index + 1);
    const auto power = int32_t(GetMainPlayer()->GetBattlePower());
    showTitle(get<D_Canvas>("CanvsMain"), rank);
    auto* progress = get<D_Progress>("CanvsMain.Progress");  // is full at the highest rank
    progress->SetMaximum(next ? next->Might - rank.Might : 1);
    progress->SetContentValue(next ? power - rank.Might : 1);
    setText("CanvsMain.LabelPower", next ? formatText("%d/%d", power, next->Might) : std::to_string(power));

    m_boxGlow.stop();
    show("CanvsMain.ImgGetBox", isBoxTaken());
    if (!isBoxTaken()) m_boxGlow.play(WaitingGlow, get("CanvsMain.ImgBox"));
    const bool sellsGift =
        !rank.package.empty() && !Player_Power::Instance()->IsNobilityGiftPurchased(rank.index);
    m_giftGlow.stop();
    show("CanvsMain.ImgGift", sellsGift);
    if (sellsGift) m_giftGlow.play(WaitingGlow, get("CanvsMain.ImgGift"));
}

void NobilityFrame::takeDailyBox() {
    if (!isBoxTaken()) {
        if (!RequestGainNobilityAward()) return;
        AudioManager::Instance()->PlayEffect(BoxSound);
        if (ownRank()) NobilityInfoPopFrame::Instance()->ShowDailyRewrd(ownRank()->index);
    }
    say(Texts::ThisOneIsYours);  // is also shown if the player had taken the box before
}

// --- The list of ranks

void NobilityFrame::showRanks() {
    const auto& ranks = itemTables().nobility();
    if (m_ranks->Count() != int(ranks.size())) {
        m_rowGlows.clear();
        m_ranks->Build(int(ranks.size()));
    }
    for (int i = 0; i < m_ranks->Count(); ++i) showRank(m_ranks->Data(i), ranks[size_t(i)]);
}

void NobilityFrame::showRank(D_Canvas* row, const T_NobilityInfo& rank) {
    showTitle(row, rank);
    auto* power = row->Find<D_Label>("LabelPower");
    power->SetText(std::to_string(rank.Might));
    const bool isTooWeak = int64_t(GetMainPlayer()->GetBattlePower()) < rank.Might;
    power->SetColor(isTooWeak ? Red : Green);
    showBonuses(row, rank);
    onIcon(row, "DailyRewardCanvas",
           [index = rank.index] { NobilityInfoPopFrame::Instance()->ShowDailyRewrd(index); });
    const float x = showFeatures(row, rank);
    row->Show("GiftCanvas", !rank.package.empty());
    if (!rank.package.empty()) showGift(row, rank, x);
}

void NobilityFrame::onIcon(D_Canvas* row, const std::string& canvas, std::function<void()> tapped) {
    D_Control* icon = row->Find(canvas + ".Icon");
    icon->RemoveAllEvent();
    onTap(icon, this, std::move(tapped));
}

void NobilityFrame::showBonuses(D_Canvas* row, const T_NobilityInfo& rank) {
    row->SetText("PressPowerCanvas.Num", formatText("%d%%", rank.Num));
    row->SetText("GobinCanvas.Num", formatText("%d%%", rank.GoblinAdd));
    for (auto [icon, kind] :
         {std::pair("PressPowerCanvas.Icon", PressPower), {"GobinCanvas.Icon", GoblinBonus}}) {
        row->Find(icon)->setTag(kind);
        onClick(row->Find(icon), &NobilityFrame::_IconClick);
    }
}

float NobilityFrame::showFeatures(D_Canvas* row, const T_NobilityInfo& rank) {
    float x = row->Find("FeatureCanvas1")->getPosition().x;
    const float gap = uiScaled(32);
    for (size_t feature = 0; feature < MostFeatures; ++feature) {
        const std::string canvas = formatText("FeatureCanvas%d", int(feature + 1));
        row->Show(canvas, feature < rank.features.size());
        if (feature >= rank.features.size()) continue;
        row->SetPicture(canvas + ".Icon", rank.features[feature].ComIcon);
        onIcon(row, canvas, [=, index = rank.index] {
            NobilityInfoPopFrame::Instance()->ShowFeatureIntro(index, int(feature));
        });
        x += onwards(row->Find(canvas)->getContentSize().width + gap);
    }
    return x;
}

void NobilityFrame::showGift(D_Canvas* row, const T_NobilityInfo& rank, float x) {
    const int index = rank.index;
    D_Control* gift = row->Find("GiftCanvas");
    gift->setPosition(x, gift->getPosition().y);
    onIcon(row, "GiftCanvas", [=] { NobilityInfoPopFrame::Instance()->ShowGift(index); });
    const bool bought = Player_Power::Instance()->IsNobilityGiftPurchased(index);
    row->Show("GiftCanvas.Check", bought);
    const bool canBuy = !bought && ownRank()->index >= index;
    Effects& glow = m_rowGlows[index];
    if (!canBuy)
        glow.stop();
    else if (!glow.isPlaying())
        glow.play(RowGlow, gift);
}
