#include "Classes/UI/WorldBoss/WorldBossActivityFrame.h"

#include "Classes/Data/EventTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/WorldBoss/WorldBossFrame.h"
#include "Classes/UI/WorldBoss/WorldBossHelpFrame.h"
#include "Classes/UI/WorldBoss/WorldBossRankFrame.h"
#include "Classes/UI/WorldBoss/WorldBossRewardAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr int RewardShine = 23;  // effect

enum : uint32_t {
    TextHisFriends = 110038,
    TextLastDamage = 110039,
    TextAllDamage = 110040,
    TextTricks = 110041,
    TextLastScore = 110042,
    TextAllScore = 110043,
    TextGifts = 110051,
    TextLeader = 110055,
    TextGetReady = 993212
};

WorldBossMgr& boss() { return *WorldBossMgr::Instance(); }

}  // namespace

uint32_t worldBossActivityName(int activity) {
    switch (WB_ActivityType(activity)) {
        case WBLegion: return TextHisFriends;
        case WBTrick: return TextTricks;
        case WBDonation: return TextGifts;
        case WBLeader: return TextLeader;
    }
    return 0;
}

void showWorldBossRewards(D_Canvas* cells, const std::vector<T_WorldRewardItem>& items, BaseFrame* frame) {
    std::vector<Goods> rewards;
    for (const auto& [id, count] : items) rewards.push_back({.type = RewardItem, .id = id, .amount = count});
    showRewards(cells, rewards, frame);
}

void WorldBossActivityFrame::_initUI() {
    FormBase::_initUI();
    get<D_Progress>("LeftCanvas.ProCreate")->SetMaximum(100);
    onClick("LeftCanvas.RankImg", [this] {
        Close(true);
        WorldBossRankFrame::Instance()->Show(this, m_activity);
    });
    onClick("LeftCanvas.BtnHelp", [this] {
        Close(true);
        WorldBossHelpFrame::Instance()->Show(this, m_activity);
    });
    onClick("LeftCanvas.BtnReward", [this] { takeReward(); });
}

void WorldBossActivityFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(worldBossActivityName(m_activity)));
    setText("LeftCanvas.BtnReward.Label", Texts::Taken);
    setText("LeftCanvas.CanvasTime.Label", Texts::NotJustYet);
}

void WorldBossActivityFrame::_initData() {
    FormBase::_initData();
    if (boss().IsNeedRefreshInfo()) boss().MyRequestWorldBossInfo();
    Refresh();
}

void WorldBossActivityFrame::_doClose() {
    m_shine.stop();
    FormBase::_doClose();
}

void WorldBossActivityFrame::Refresh() {
    if (!IsShow()) return;
    const auto status = boss().GetRewardStatus(m_activity);
    const bool taken = status == WorldBossMgr::RewardTaken, ready = status == WorldBossMgr::RewardReady;
    get<D_Progress>("LeftCanvas.ProCreate")->SetContentValue(boss().GetActivityCompleteRate(m_activity));
    setText("LeftCanvas.ExpNumLabel", boss().GetActivityCompleteRateDes(m_activity));
    get<D_Image>("LeftCanvas.BtnReward.bkg")->SetGray(!ready);
    get("LeftCanvas.BtnReward")->SetTouchEnable(!taken);
    show("LeftCanvas.BtnReward.Label", taken);
    m_shine.stop();
    if (ready) m_shine.play(RewardShine, get("LeftCanvas.BtnReward"));
    showTries();
    showActivity();
    Update();
}

void WorldBossActivityFrame::Update() {
    if (!IsShow()) return;
    const int left = int(boss().rewardSeconds(m_activity));
    show("LeftCanvas.CanvasTime", left >= 1);
    setText("LeftCanvas.CanvasTime.LabelTime", formatText("%02d:%02d", left / 60, left % 60));
}

void WorldBossActivityFrame::takeReward() {
    const auto status = boss().GetRewardStatus(m_activity);
    if (status == WorldBossMgr::RewardReady)
        WorldBossRewardAlertFrame::Instance()->Show(this, m_activity);
    else
        WorldBossMgr::ShowRewardErrorMsg(status);
}

// --- Challenges

void WorldBossActivityFrame::onChallenge(const std::string& button, std::function<void()> begin) {
    m_challengeButtons.push_back(button);
    onClick(button, [this, begin = std::move(begin)] {
        if (const uint32_t why = boss().whyNotNow(m_activity))
            say(why);
        else
            begin();
    });
}

void WorldBossActivityFrame::offerTicket(const std::string& canvas, uint16_t item) {
    m_ticket = {canvas, item};
    onClick(canvas, [this] { FunctionHelp::WantToDo(HelpUseItem, m_ticket.item, this); });
}

void WorldBossActivityFrame::showTries() {
    const int left = boss().self().challenges[m_activity], most = worldTables().worldBossChallenges();
    const bool runs = boss().isOpen() && !boss().isCompleted(m_activity);
    for (const std::string& button : m_challengeButtons) {
        enable(button);
        get<D_Image>(button + ".bkg")->SetGray(!runs || !left);
        show(button + ".LabelNum", runs);
        constexpr int raised = 13;  // the text is above the number
        D_Control* label = get(button + ".Label");
        label->setPositionY(float((get(button)->Height() - label->Height()) / 2 + (runs ? raised : 0)));
        setText(button + ".LabelNum", formatText("%d/%d", left, most));
    }
    if (m_ticket.item) show(m_ticket.button, left < most && playerItemUse->CanUseItem(m_ticket.item));
}

// --- Activities that show results

void WorldBossChallengeFrame::_initUI() {
    WorldBossActivityFrame::_initUI();
    onChallenge("BtnChallenge", [this] { begin(); });
    offerTicket("UseProItemCavs", m_challenge.ticket);
}

void WorldBossChallengeFrame::_setText() {
    WorldBossActivityFrame::_setText();
    setText("Info.LastTitle", m_challenge.lastTitle);
    setText("Info.AllTitle", m_challenge.allTitle);
    setText("BtnChallenge.Label", m_challenge.beginText);
}

void WorldBossChallengeFrame::showActivity() {
    const auto [last, all] = results();
    setText("Info.Last", WorldBossMgr::FormatThousandsSeparator(last));
    setText("Info.All", WorldBossMgr::FormatThousandsSeparator(all));
}

WorldBossActivityOneFrame::WorldBossActivityOneFrame()
    : WorldBossChallengeFrame("WorldBossActivityOne.xml", {.activity = WBLegion,
                                                           .lastTitle = TextLastDamage,
                                                           .allTitle = TextAllDamage,
                                                           .beginText = TextGetReady,
                                                           .ticket = FriendsTicket}) {}

WorldBossChallengeFrame::Results WorldBossActivityOneFrame::results() const {
    return {.last = boss().self().lastLegionDamage, .all = boss().self().legionDamage};
}
void WorldBossActivityOneFrame::begin() {
    Close();
    WorldBossFrame::Instance()->Close();
    GameLogic::Instance()->SetGameState(StateWorldBossMap);
}

WorldBossActivityTrickFrame::WorldBossActivityTrickFrame()
    : WorldBossChallengeFrame("WorldBossActivityTrick.xml", {.activity = WBTrick,
                                                             .lastTitle = TextLastScore,
                                                             .allTitle = TextAllScore,
                                                             .beginText = Texts::Fight,
                                                             .ticket = TrickTicket}) {}

WorldBossChallengeFrame::Results WorldBossActivityTrickFrame::results() const {
    return {.last = boss().self().lastScore, .all = boss().self().score};
}
void WorldBossActivityTrickFrame::begin() {
    enable("BtnChallenge", false);  // until the answer has come
    boss().MyRequestChallengeTrick();
}
void WorldBossActivityTrickFrame::RespMsgChallengeTrick(const MSG_RESP_WORLDBOSS_CHALLENGETRICK& run) {
    if (!IsShow()) return;
    if (run.result == WB_Challenge::Granted || run.result == WB_Challenge::Failed)
        Close();
    else
        Refresh();  // enables the button again
}
